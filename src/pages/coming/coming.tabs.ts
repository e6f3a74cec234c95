/*
 * Fills a tab with a title and a sentence by way of `coming-page`. Without a bound segment the
 * input holds 'WORK'.
 */
import { Component, input } from '@angular/core';
import { ComingPage } from '../../components/layout/coming-page';
import type { TagGroup } from '../../records/hashtags';

@Component({
  selector: 'page-tags',
  imports: [ComingPage],
  template: `<coming-page title="#Tags" text="The #tags of your work and life will stand here." [tab]="true" />`,
})
export class TagsPage {
  /** The list to begin with. */
  readonly tagsSegment = input<TagGroup>('WORK');
}
