import { Component, computed, inject, input, linkedSignal, type OnInit, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { helpCircleOutline } from 'ionicons/icons';
import { HashtagActions } from '../../components/hashtags/hashtag-actions';
import type { TagFilter } from '../../components/hashtags/tag-filter';
import { Icon } from '../../components/layout/icon';
import { PageHeader } from '../../components/layout/page-header';
import { SearchBox } from '../../components/layout/search-box';
import { Segments } from '../../components/layout/segments';
import { ShortNumberPipe } from '../../pipes/short-number';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { LanguagesProvider } from '../../providers/languages';
import { closing, Navigation } from '../../providers/navigation';
import type { TagCount } from '../../records/hashtags';

/** All #tags of a profile, from which one may be picked to read its cards. */
@Component({
  selector: 'page-follow-hash-tags',
  imports: [Icon, IonContent, PageHeader, SearchBox, Segments, ShortNumberPipe],
  templateUrl: './follow-hash-tags.page.html',
  styleUrl: './follow-hash-tags.page.css',
})
export class FollowHashTagsPage implements OnInit {
  /** The list to begin with. */
  readonly tagsSegment = input<'work' | 'life'>('work');
  /** Shows the tags handed over, from which one may be picked, and not all that the member follows. */
  readonly isExpand = input(false);
  readonly editTag = input(false);
  readonly workTags = input<readonly TagCount[]>([]);
  readonly lifeTags = input<readonly TagCount[]>([]);
  readonly close = closing<TagFilter>();

  private readonly actions = inject(HashtagActions);
  private readonly api = inject(HashtagApi);
  private readonly navigation = inject(Navigation);
  private readonly languages = inject(LanguagesProvider);
  protected readonly labels = this.languages.section('FOLLOWHASHTAGS');
  protected readonly growLabels = this.languages.section('POPUPGROWNETWORK');
  protected readonly helpCircleOutline = helpCircleOutline;

  protected readonly segment = linkedSignal(() => this.tagsSegment());
  protected readonly segments = computed(() =>
    (['work', 'life'] as const).map(value => ({
      value,
      label: this.labels()[value],
      note: `${this.labels()['following']} (${this.tagsOf(value).length})`,
    })),
  );
  protected readonly searchInput = signal('');
  protected readonly shown = computed(() => {
    const sought = this.searchInput().toLowerCase();
    const tags = this.tagsOf(this.segment());
    return sought.trim() ? tags.filter(({ name }) => name.toLowerCase().includes(sought)) : tags;
  });

  ngOnInit(): void {
    void this.tagsCategorization();
  }

  private tagsOf(segment: 'work' | 'life'): readonly TagCount[] {
    return segment === 'work' ? this.workTags() : this.lifeTags();
  }

  private async tagsCategorization(): Promise<void> {
    const tags_list = await this.api.uncategorised().catch(() => []);
    if (tags_list.length) await this.navigation.popover('PopupCategorizeHashtagsPage', { tags_list });
  }

  protected grownetworkPopup(): void {
    void this.navigation.popover('PopupGrowNetworkPage');
  }

  /** Hands the cards of a tag to the page that wants to show them. */
  protected async filterByHashtag(tag: string): Promise<void> {
    const cards = await this.actions.cardsOf(tag, this.labels()['getting_matching_cards']);
    if (cards) await this.close({ tag, followed: true, cards });
  }
}
