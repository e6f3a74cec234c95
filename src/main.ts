import { inject, provideAppInitializer, provideBrowserGlobalErrorListeners } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { mdTransitionAnimation } from '@ionic/core/components';
import { arrowBack } from 'ionicons/icons';
import { AppRootComponent } from './app/app-root.component';
import { AppConfig } from './editions/app-config';
import { provideIonic } from './app/ionic';
import { StartUp } from './app/start-up';
import { keepFieldInSight, showWhatHasFocus } from './device/keyboard';
import { platformName } from './device/platform';
import { PAGES } from './pages/pages';
import { PAGE_TABLE } from './providers/navigation';
import { paintEdition } from './theme/edition';

paintEdition(AppConfig);
keepFieldInSight();
showWhatHasFocus();

// Not awaited: with an await at the top the build would scatter the first screen over dozens of files.
void bootstrapApplication(AppRootComponent, {
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideIonic({
      useSetInputAPI: true,
      mode: 'md',
      // Or else Ionic loads it with the first page that opens. If it got lost then, many browsers would open none until a reload.
      navAnimation: mdTransitionAnimation,
      // An iPhone has no back key, and tabs that another page has opened no back button.
      swipeBackEnabled: platformName() === 'ios',
      backButtonText: '',
      backButtonIcon: arrowBack,
      scrollAssist: true,
      scrollPadding: false,
    }),
    { provide: PAGE_TABLE, useValue: PAGES },
    provideAppInitializer(() => inject(StartUp).ask()),
  ],
});
