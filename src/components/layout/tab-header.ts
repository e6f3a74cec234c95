import { Component, ElementRef, afterNextRender, inject, signal } from '@angular/core';
import { AppLogo } from './app-logo';
import { MenuButton } from './menu-button';

/** The header of the four tabs; the page puts its buttons inside. A line shows once the page below has been scrolled. */
@Component({
  selector: 'tab-header',
  imports: [AppLogo, MenuButton],
  template: `
    <header class="bar" [class.scrolled]="scrolled()">
      <menu-button />
      <app-logo />
      <div class="bar-buttons"><ng-content /></div>
    </header>
  `,
})
export class TabHeader {
  protected readonly scrolled = signal(false);

  constructor() {
    const host: HTMLElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(async () => {
      const content = host.parentElement?.querySelector('ion-content');
      const scroller = await content?.getScrollElement?.();
      scroller?.addEventListener('scroll', () => this.scrolled.set(scroller.scrollTop > 0), { passive: true });
    });
  }
}
