import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { MenuController } from '@ionic/angular/menu-controller';
import { menuOutline } from 'ionicons/icons';

@Component({
  selector: 'menu-button',
  imports: [IonIcon],
  template: `
    <button type="button" class="icon-button" aria-label="Menu" (click)="menu.toggle('menu1')">
      <ion-icon [icon]="menuOutline" aria-hidden="true" />
    </button>
  `,
})
export class MenuButton {
  protected readonly menu = inject(MenuController);
  protected readonly menuOutline = menuOutline;
}
