import { type EnvironmentProviders, makeEnvironmentProviders, provideAppInitializer } from '@angular/core';
import { AngularDelegate, ConfigToken } from '@ionic/angular/common';
import { initialize, type IonicConfig } from '@ionic/core/components';

/**
 * Sets Ionic up for one stack of pages. Its own set-up also brings Angular's router, popovers and modals into the first
 * download: a third of it, for nothing that the first page needs.
 */
export function provideIonic(config: IonicConfig & { useSetInputAPI: boolean }): EnvironmentProviders {
  return makeEnvironmentProviders([
    { provide: ConfigToken, useValue: config },
    AngularDelegate,
    provideAppInitializer(() => {
      // Without this mark Ionic hides its elements until a step that never comes here.
      document.documentElement.classList.add('ion-ce');
      initialize(config);
    }),
  ]);
}

/**
 * From now on a page that opens is told by its heading, and going back returns to the control that opened it. The first page
 * of a start needs neither, and to move the focus takes a layout of its own.
 */
export function moveFocusWithPages(): void {
  (window as unknown as { Ionic: { config: Map<string, unknown> } }).Ionic.config.set('focusManagerPriority', [
    'heading',
  ]);
}
