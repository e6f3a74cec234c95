/*
 * Lists the tags of a card, loaded on entering. The title and the rows both follow `hashTagsList`,
 * so they change together. Opening a row closes the page with that tag as its result, while
 * following one leaves the page open and goes through the shared hashtag actions.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { HashtagActions, ON_TAGS_OF_CARD } from '../../components/hashtags/hashtag-actions';
import { TagList } from '../../components/hashtags/tag-list';
import { TagRow } from '../../components/hashtags/tag-row';
import { ListState } from '../../components/layout/list-state';
import { PageHeader } from '../../components/layout/page-header';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { LanguagesProvider } from '../../providers/languages';
import { closing, type Needed } from '../../providers/navigation';
import type { Id } from '../../records/common';
import type { HashtagEntry } from '../../records/hashtags';
import type { PageHooks } from '../page-hooks';

/** Beside longer names there is no room for words. */
const LONGEST_BESIDE = 13;

/** The #tags of a card, to be followed; one may be picked to read its cards. */
@Component({
  selector: 'page-tags-used',
  imports: [IonContent, ListState, PageHeader, TagRow],
  template: `
    <page-header [title]="title()" />
    <ion-content>
      <list-state [list]="hashTagsList" />
      @if (hashTagsList.tags().length) {
        <div class="card">
          @for (tag of hashTagsList.tags(); track tag.hashtag.name) {
            <tag-row
              [tag]="tag"
              [labels]="labels()"
              [longest]="longestBeside"
              [marksAll]="true"
              (opened)="close({ tag: tag.hashtag.name, followed: tag.is_following })"
              (followed)="follow(tag)"
            />
          }
        </div>
      }
    </ion-content>
  `,
  styles: `
    .card {
      padding: 0;
    }
  `,
})
export class TagsUsedPage implements PageHooks {
  /** The card. */
  readonly id: Needed<Id> = input.required();
  /**
   * `followed` is the state at the moment of the tap, after any following done on this page.
   */
  readonly close = closing<{ tag: string; followed: boolean }>();

  private readonly actions = inject(HashtagActions);
  private readonly api = inject(HashtagApi);
  protected readonly labels = inject(LanguagesProvider).section('TAGSUSED');
  /**
   * A template can reach only members of its class, so the constant needs a field.
   */
  protected readonly longestBeside = LONGEST_BESIDE;
  protected readonly hashTagsList = new TagList(async () => {
    // Read inside the loader because the required input isn't set yet when the field is created.
    const hashtags = await this.api.ofCard(this.id());
    // The answer carries no total of its own, so its length serves as one: three tags give a total
    // of 3.
    return { hashtags, total_count: hashtags.length };
  });
  /**
   * Empty until there are tags, so neither a loading nor an empty list shows a count of 0. Three
   * tags give "#Tags used (3)" with the English label.
   */
  protected readonly title = computed(() => {
    const { length } = this.hashTagsList.tags();
    return length ? `#${this.labels()['tags_used']} (${length})` : '';
  });

  ionViewDidEnter(): void {
    // Runs on each entry. The catch keeps a failed load from ending as an unhandled rejection.
    this.hashTagsList.first().catch(() => undefined);
  }

  protected follow(tag: HashtagEntry): void {
    // The list goes along with the tag, as the action works on both. It isn't awaited, so the tap
    // returns at once.
    void this.actions.toggle(this.hashTagsList, tag, ON_TAGS_OF_CARD);
  }
}
