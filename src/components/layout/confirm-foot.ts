import { Component, input, output } from '@angular/core';
import { checkmark } from 'ionicons/icons';
import { Icon } from './icon';

/** The foot of a page on which somebody was chosen: what is done with them, as one button. */
@Component({
  selector: 'confirm-foot',
  imports: [Icon],
  template: `
    <footer class="page-foot">
      <button type="button" class="round-button" [disabled]="disabled()" (click)="tapped.emit()">
        {{ label() }}
        <app-icon [icon]="icon()" aria-hidden="true" />
      </button>
    </footer>
  `,
  styles: `
    .round-button {
      flex: 0 1 auto;
      gap: 16px;
      width: auto;
      min-height: 44px;
      height: auto;
    }
    app-icon {
      flex: none;
    }
  `,
})
export class ConfirmFoot {
  readonly label = input.required<string | undefined>();
  readonly icon = input(checkmark);
  readonly disabled = input(false);
  readonly tapped = output();
}
