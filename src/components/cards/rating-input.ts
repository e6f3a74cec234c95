import { Component, input } from '@angular/core';
import type { FeedItem } from '../../records/card';

@Component({
  selector: 'rating-input',
  template: `<p>{{ item().feed.votes }}</p>`,
})
export class RatingInputBox {
  readonly item = input.required<FeedItem>();
}
