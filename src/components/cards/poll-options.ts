import { Component, input } from '@angular/core';
import type { FeedItem } from '../../records/card';

@Component({
  selector: 'poll-options',
  template: `@for (option of item().feed.options; track option.id) {
    <p dir="auto">{{ option.name }}</p>
  }`,
})
export class PollOptions {
  readonly item = input.required<FeedItem>();
}
