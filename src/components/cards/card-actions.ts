import { Injectable } from '@angular/core';
import type { CardEntry } from './card-list';
import type { CardPage } from './card-page';

/** What a tap on a card does, whatever page it stands on. */
@Injectable({ providedIn: 'root' })
export class CardActions {
  async morePopup(_entry: CardEntry, _page: CardPage, _event: Event): Promise<void> {}
}
