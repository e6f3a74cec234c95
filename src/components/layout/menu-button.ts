import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { MenuController } from '@ionic/angular/menu-controller';
import { menuOutline } from 'ionicons/icons';

@Component({
  selector: 'menu-button',
  imports: [IonIcon],
  template: `
    <button type="button" class="icon-button" aria-label="Menu" (click)="open(button)" #button>
      <ion-icon [icon]="menuOutline" aria-hidden="true" />
    </button>
  `,
})
export class MenuButton {
  private readonly menu = inject(MenuController);
  protected readonly menuOutline = menuOutline;

  /** The closed menu gives the focus back, unless something else has taken it. */
  protected async open(button: HTMLElement): Promise<void> {
    const menu = await this.menu.get('menu1');
    const giveBack = () => {
      const { activeElement } = document;
      if (activeElement === document.body || menu?.contains(activeElement)) button.focus();
    };
    menu?.addEventListener('ionDidClose', giveBack, { once: true });
    await menu?.open();
  }
}
