/*
 * Shows one fixed sentence in place of the choice that it announces. Whoever opens it must still
 * hand over a tag, since that input is required.
 */
import { Component, input } from '@angular/core';
import { closing, type Needed } from '../../providers/navigation';
import type { HashtagEntry } from '../../records/hashtags';

@Component({
  selector: 'page-popup-tag-which-interest-area',
  template: `<p class="popover-title">You will put this #tag into a category here.</p>`,
})
export class PopupTagWhichInterestAreaPage {
  readonly tag: Needed<HashtagEntry> = input.required();
  readonly close = closing<'open' | 'close'>();
}
