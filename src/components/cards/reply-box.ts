import { Component, input } from '@angular/core';
import type { FeedItem } from '../../records/card';

@Component({
  selector: 'reply-box',
  template: ``,
})
export class ReplyBox {
  readonly item = input.required<FeedItem>();
}
