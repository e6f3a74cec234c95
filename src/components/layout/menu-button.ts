/*
 * Draws the button that opens the menu. It hands Menu a callback that receives the menu's element
 * and decides whether the focus returns to this button.
 */
import { Component, inject } from '@angular/core';
import { menuOutline } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { Menu } from '../../providers/menu';
import { Icon } from './icon';

@Component({
  selector: 'menu-button',
  imports: [Icon],
  template: `
    <button type="button" class="icon-button" [attr.aria-label]="names().menu" (click)="open(button)" #button>
      <app-icon [icon]="menuOutline" aria-hidden="true" />
    </button>
  `,
})
export class MenuButton {
  private readonly menu = inject(Menu);
  protected readonly names = controlNames();
  protected readonly menuOutline = menuOutline;

  /** The closed menu gives the focus back, unless something else has taken it. */
  protected async open(button: HTMLElement): Promise<void> {
    await this.menu.open(menu => {
      // The body is active when no element holds the focus. A field elsewhere that has been
      // focused meanwhile passes neither test and keeps it.
      const { activeElement } = document;
      if (activeElement === document.body || menu.contains(activeElement)) button.focus();
    });
  }
}
