import { afterNextRender, Component, computed, inject, Injector, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { HashtagActions, ON_TAGS_TAB } from '../../components/hashtags/hashtag-actions';
import { TagChips } from '../../components/hashtags/tag-chips';
import type { TagList } from '../../components/hashtags/tag-list';
import { ListEnd } from '../../components/layout/list-end';
import { ListState } from '../../components/layout/list-state';
import { LoaderIcon } from '../../components/layout/loader-icon';
import { SearchBox } from '../../components/layout/search-box';
import { Segments } from '../../components/layout/segments';
import { TabHeader } from '../../components/layout/tab-header';
import { TabButtons } from '../../components/members/tab-buttons';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { Opened } from '../../providers/opened';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import type { HashtagEntry, TagGroup } from '../../records/hashtags';
import type { PageHooks } from '../page-hooks';
import { GroupLists } from './group-lists';

/** How long the member must rest while typing. */
const REST_MS = 500;

/** The tab in which members choose what they read about: the #tags of work and those of life. */
@Component({
  selector: 'page-tags',
  imports: [
    IonContent,
    ListEnd,
    ListState,
    LoaderIcon,
    SafeHtmlPipe,
    SearchBox,
    Segments,
    TabButtons,
    TabHeader,
    TagChips,
  ],
  templateUrl: './tags.page.html',
  styleUrl: './tags.page.css',
})
export class TagsPage implements PageHooks {
  /** The group to begin with. */
  readonly tagsSegment = input<TagGroup>('WORK');

  private readonly actions = inject(HashtagActions);
  private readonly api = inject(HashtagApi);
  private readonly injector = inject(Injector);
  private readonly navigation = inject(Navigation);
  private readonly opened = inject(Opened);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  private readonly store = inject(GlobalStore);
  protected readonly labels = inject(LanguagesProvider).section('TAGS');
  protected readonly rest = REST_MS;

  private readonly groups = { WORK: new GroupLists(this.api, 'WORK'), LIFE: new GroupLists(this.api, 'LIFE') };
  protected readonly segment = linkedSignal(() => this.tagsSegment());
  protected readonly group = computed(() => this.groups[this.segment()]);

  protected readonly groupNames = computed(() => [
    { value: 'WORK' as const, label: this.labels()['work_topics'] },
    { value: 'LIFE' as const, label: this.labels()['life_topics'] },
  ]);
  protected readonly listNames = computed(() => [
    { value: 'FOLLOWED' as const, label: this.labels()['followed'] },
    { value: 'POPULAR' as const, label: this.labels()['popular'] },
    { value: 'NEW' as const, label: this.labels()['new'] },
  ]);

  /** Another object after each change of the member's tags or identity. */
  private readonly changes = computed(() => [this.store.identity(), this.store.tagChanges(), this.actions.toggled()]);
  private readAt: object | undefined;
  /** Rises whenever the member turns to something else. */
  private turns = 0;

  ionViewDidEnter(): void {
    if (this.isStale) this.initialiseItems();
    else if (this.group().list().failure() !== null) void this.group().read();
    void this.tagsCategorization();
    // A tag that was tapped on another page may still be on its way.
    const { turns } = this;
    void this.actions.answered()?.then(() => {
      if (this.isStale && turns === this.turns) this.initialiseItems();
    });
  }

  ionViewWillLeave(): void {
    this.turns++;
  }

  private get isStale(): boolean {
    return this.readAt !== this.changes();
  }

  private initialiseItems(): void {
    this.readAt = this.changes();
    this.segment.set(this.tagsSegment());
    for (const { chosen } of Object.values(this.groups)) chosen.set('FOLLOWED');
    this.profile.load().catch(() => undefined);
    void this.group().readAll('FOLLOWED');
  }

  /** Offers to sort tags that belong neither to work nor to life yet, unless the member is busy by then. */
  private async tagsCategorization(): Promise<void> {
    const { turns } = this;
    const isBusy = this.opened.sinceNow();
    const tags_list = await this.api.uncategorised().catch(() => []);
    if (tags_list.length && turns === this.turns && !(await isBusy())) {
      await this.navigation.popover('PopupCategorizeHashtagsPage', { tags_list });
    }
  }

  protected chooseGroup(group: TagGroup): void {
    this.segment.set(group);
    void this.group().readAll('FOLLOWED');
  }

  protected type(text: string): void {
    this.turns++;
    this.group().list().search.set(text);
  }

  /** The search key asks once more, for instance after a failure. */
  protected search(): void {
    if (!this.group().list().loading()) void this.group().read();
  }

  protected showAllOrLess(button: HTMLElement): void {
    if (!this.group().canFold()) return void this.showAllFollowingTags();
    this.group().fold();
    // Hundreds of tags above it have gone.
    afterNextRender(() => button.scrollIntoView({ block: 'nearest' }), { injector: this.injector });
  }

  private async showAllFollowingTags(): Promise<void> {
    try {
      await this.group().unfold();
    } catch (error) {
      void this.overlays.toastFailure(error, { position: 'top' });
    }
  }

  protected async topicActions(list: TagList, topic: HashtagEntry): Promise<void> {
    const failed = this.labels()['something_went_wrong'];
    await this.actions.toggle(list, topic, ON_TAGS_TAB(this.segment()), { failed });
    // What the member followed here, the page knows, though another may be open by now.
    this.readAt = this.changes();
  }

  protected async onLongPress(topic: HashtagEntry): Promise<void> {
    this.turns++;
    const choice = await this.navigation.popover('PopupTopicOptionsPage', { topic });
    if (choice === 'cards') await this.filterByHashtag(topic);
    if (choice === 'influncers') void this.navigation.push('ViewByTopicPage', { topic: topic.hashtag.name });
  }

  /** The tag's cards, on a home timeline of their own. */
  private async filterByHashtag({ hashtag, is_following }: HashtagEntry): Promise<void> {
    if (!hashtag.stories_count) return;
    const isAwaited = this.navigation.awaited();
    const cards = await this.actions.cardsOf(hashtag.name, this.labels()['getting_matched_cards']);
    if (!cards || !(await isAwaited())) return;
    void this.navigation.push('TabsPage', { tagFilter: { tag: hashtag.name, followed: is_following, cards } });
  }
}
