import { Component, inject } from '@angular/core';
import { CardItem } from './card-item';
import { CardPage } from './card-page';

/** The cards of a page in their order. */
@Component({
  selector: 'card-feed',
  imports: [CardItem],
  template: `
    @for (entry of list.entries(); track entry.key) {
      <card-item [entry]="entry" />
    }
  `,
})
export class CardFeed {
  protected readonly list = inject(CardPage).list;
}
