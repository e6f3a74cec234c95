import { Component, input } from '@angular/core';
import type { FeedItem } from '../../records/card';

@Component({
  selector: 'latest-comments',
  template: `@for (comment of item().feed.latest_comments; track comment.id) {
    <p dir="auto">{{ comment.user.name }}</p>
  }`,
})
export class LatestComments {
  readonly item = input.required<FeedItem>();
}
