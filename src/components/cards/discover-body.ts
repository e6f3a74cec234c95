import { Component, input } from '@angular/core';
import type { FeedItem } from '../../records/card';

@Component({
  selector: 'discover-body',
  template: `
    @if (part() !== 'results') {
      <h2 dir="auto">{{ item().feed.title }}</h2>
    }
    @if (part() !== 'heading') {
      @for (result of item().feed.results; track $index) {
        <p dir="auto">{{ result.feed.title }}</p>
      }
    }
  `,
})
export class DiscoverBody {
  readonly item = input.required<FeedItem>();
  /** Profiles show the heading above the text and the results below it. */
  readonly part = input<'whole' | 'heading' | 'results'>('whole');
}
