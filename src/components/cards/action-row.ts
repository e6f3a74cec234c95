import { Component, input } from '@angular/core';
import type { FeedItem } from '../../records/card';

@Component({
  selector: 'action-row',
  template: `<p>{{ item().feed.likes }} · {{ item().feed.dislikes }} · {{ item().feed.comments.length }}</p>`,
})
export class ActionRow {
  readonly item = input.required<FeedItem>();
}
