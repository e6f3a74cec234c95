import { Component, inject, input, output } from '@angular/core';
import { CardPage } from './card-page';

/** Under the beginning of something long: shows the rest, and folds it up again. */
@Component({
  selector: 'see-more',
  template: `
    <button type="button" [attr.aria-expanded]="open()" (click)="toggled.emit()">
      {{ label(open() ? 'see_less' : 'see_more') }}
    </button>
  `,
  styles: `
    button {
      display: block;
      min-height: 44px;
      margin-block: 0 -12px;
      margin-inline: auto 0;
      color: var(--accent);
      font-style: italic;
    }
  `,
})
export class SeeMore {
  readonly open = input.required<boolean>();
  readonly toggled = output();

  protected readonly label = inject(CardPage).label;
}
