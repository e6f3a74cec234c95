/*
 * Offers two ways on from a tag and hands back which one was taken; going there is the opener's
 * part. The row for the cards can't be tapped while the tag has none, whereas the other one can
 * always be chosen.
 */
import { Component, inject, input } from '@angular/core';
import { albumsOutline, peopleOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { LanguagesProvider } from '../../providers/languages';
import { closing, type Needed } from '../../providers/navigation';
import type { HashtagEntry } from '../../records/hashtags';

/** What else there is to do with a #tag than to follow it. */
@Component({
  selector: 'page-popup-topic-options',
  imports: [Icon],
  template: `
    <h2 class="popover-title">{{ labels()['options'] }}</h2>
    <button type="button" class="option-row" [disabled]="!topic().hashtag.stories_count" (click)="close('cards')">
      <app-icon [icon]="icons.albumsOutline" aria-hidden="true" />
      {{ labels()['all_cards'] }}
    </button>
    <button type="button" class="option-row" (click)="close('influncers')">
      <app-icon [icon]="icons.peopleOutline" aria-hidden="true" />
      {{ labels()['influncers'] }}
    </button>
  `,
  styles: `
    :host {
      padding-bottom: 8px;
    }
    .popover-title {
      padding-bottom: 8px;
    }
    :disabled {
      opacity: 0.5;
    }
  `,
})
export class PopupTopicOptionsPage {
  /**
   * Its count of stories decides on the first row: 0 or a missing count disables it, 1 or more
   * enables it.
   */
  readonly topic: Needed<HashtagEntry> = input.required();
  /**
   * Openers compare with exactly these words. The spelling of the second is also that of its
   * label's key, so neither can be altered alone.
   */
  readonly close = closing<'cards' | 'influncers'>();

  protected readonly labels = inject(LanguagesProvider).section('TOPICOPTIONS');
  protected readonly icons = { albumsOutline, peopleOutline };
}
