/*
 * Cuts a list of tags to its first few and works out what the template needs beside them: how many
 * are left, which text goes with them and how follower numbers are written. All of it is computed
 * from the inputs, and the two outputs carry taps to the parent.
 */
import { Component, computed, input, output } from '@angular/core';
import { ShortNumberPipe } from '../../pipes/short-number';
import { ownTexts } from '../../providers/own-texts';
import type { TagCount, TagGroup } from '../../records/hashtags';
import type { Labels } from '../../text/labels';
import { EditButton } from '../layout/edit-button';
import type { ProfileVariant } from './profile-variants';

const FIRST = 6;

/** A member's work or life tags, the first few of them, each with the number of its followers. */
@Component({
  selector: 'tag-block',
  imports: [EditButton, ShortNumberPipe],
  templateUrl: './tag-block.html',
  styleUrls: ['../hashtags/counted-tags.css', './tag-block.css'],
  host: { '[class.capitals]': 'variant().capitals' },
})
export class TagBlock {
  readonly tags = input.required<readonly TagCount[]>();
  readonly group = input.required<TagGroup>();
  readonly variant = input.required<ProfileVariant>();
  readonly labels = input.required<Labels>();
  readonly edit = output();
  readonly more = output();

  protected readonly texts = ownTexts();
  protected readonly name = computed(() => (this.group() === 'WORK' ? 'work' : 'life'));
  protected readonly shown = computed(() => this.tags().slice(0, FIRST));
  /**
   * Nine tags give 3 and six give 0, but four give -2: only a number above 0 means that tags are
   * hidden.
   */
  protected readonly rest = computed(() => this.tags().length - FIRST);
  protected readonly matches = computed(() =>
    this.tags().length === 1 ? this.texts().match : this.labels()['matches_with_you'],
  );
  /**
   * Work tags are short on every profile; only for life tags does the variant decide.
   */
  protected readonly isShort = computed(() => this.group() === 'WORK' || this.variant().lifeFollowers === 'short');
}
