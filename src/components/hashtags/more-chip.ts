import { Component, inject, input, model } from '@angular/core';
import { chevronBack } from 'ionicons/icons';
import { LanguagesProvider } from '../../providers/languages';
import { Icon } from '../layout/icon';

/** Ends a list of chips that shows its first few only: how many more there are, or the way back to the few. */
@Component({
  selector: 'more-chip',
  imports: [Icon],
  template: `
    <button type="button" class="chip" [attr.aria-expanded]="open()" (click)="open.set(!open())">
      @if (open()) {
        <app-icon class="way" [icon]="chevronBack" role="img" [attr.aria-label]="labels()['see_less']" />
      } @else {
        +{{ count() }}
      }
    </button>
  `,
})
export class MoreChip {
  /** How many tags the first few leave out. */
  readonly count = input.required<number>();
  readonly open = model(false);

  protected readonly labels = inject(LanguagesProvider).section('TIMELINE');
  protected readonly chevronBack = chevronBack;
}
