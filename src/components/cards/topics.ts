import { Component, input } from '@angular/core';
import type { FeedItem } from '../../records/card';

@Component({
  selector: 'card-topics',
  template: `@for (tag of item().user.common_tags; track tag) {
    <p>#{{ tag }}</p>
  }`,
})
export class Topics {
  readonly item = input.required<FeedItem>();
}
