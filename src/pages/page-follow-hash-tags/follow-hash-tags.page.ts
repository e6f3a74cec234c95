/*
 * Shows the tags of work and of life in two lists that can be searched, sorted, changed and added
 * to, or merely read when the tags are handed over. What is typed serves two ends: `searchInput`
 * narrows `shown`, while a separator or the enter key turns the text into a new tag. Lists are
 * filled through `initializeItems`, again whenever an order is chosen. Popovers come only after
 * waits, so `isInFront` and `isBusy` are checked just before they open.
 */
import { Component, computed, inject, input, linkedSignal, type OnInit, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { helpCircleOutline } from 'ionicons/icons';
import { HashtagActions, ON_FOLLOW_PAGE } from '../../components/hashtags/hashtag-actions';
import type { PickedTag } from '../../components/hashtags/tag-filter';
import { TagRow } from '../../components/hashtags/tag-row';
import { Icon } from '../../components/layout/icon';
import { ListLoader } from '../../components/layout/list-loader';
import { PageHeader } from '../../components/layout/page-header';
import { SearchBox } from '../../components/layout/search-box';
import { Segments } from '../../components/layout/segments';
import { ShortNumberPipe } from '../../pipes/short-number';
import { HashtagApi, type TagOrder } from '../../providers/api/hashtag-api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { closing, Navigation } from '../../providers/navigation';
import { Opened } from '../../providers/opened';
import { Overlays } from '../../providers/overlays';
import { ownTexts } from '../../providers/own-texts';
import { ProfileService } from '../../providers/profile';
import { untilConnected } from '../../providers/until-connected';
import { isOn } from '../../records/common';
import type { HashtagEntry, TagCount } from '../../records/hashtags';
import { bareTag, committedTags } from '../../text/tags';
import { folded } from '../../text/folded';
import type { PageHooks } from '../page-hooks';
import { ListedTags } from './listed-tags';
import { SortByHashTagsComponent } from './sort-by-hash-tags';

/**
 * Shorter names are dropped without a request: `a` followed by a blank only empties the field.
 */
const SHORTEST = 2;
/** Beside longer names there is no room for words. */
const LONGEST_BESIDE = 9;
const AT_TOP = { position: 'top' } as const;

/** All #tags of a profile, or all that the member follows. One may be picked to read its cards. */
@Component({
  selector: 'page-follow-hash-tags',
  imports: [
    Icon,
    IonContent,
    ListLoader,
    PageHeader,
    SearchBox,
    Segments,
    ShortNumberPipe,
    SortByHashTagsComponent,
    TagRow,
  ],
  templateUrl: './follow-hash-tags.page.html',
  styleUrls: ['../../components/hashtags/counted-tags.css', './follow-hash-tags.page.css'],
})
export class FollowHashTagsPage implements OnInit, PageHooks {
  /** The list to begin with. */
  readonly tagsSegment = input<'work' | 'life'>('work');
  /** Shows the tags handed over. Else the page asks what the member follows, to be sorted, changed and added to. */
  readonly isExpand = input(false);
  /** Nobody is asked here to follow more tags. */
  readonly editTag = input(false);
  /**
   * Used only with `isExpand`, and copied into `lists` by `initializeItems`. A later change of the
   * input does not reach the lists by itself.
   */
  readonly workTags = input<readonly TagCount[]>([]);
  readonly lifeTags = input<readonly TagCount[]>([]);
  readonly close = closing<PickedTag>();

  private readonly actions = inject(HashtagActions);
  private readonly api = inject(HashtagApi);
  private readonly load = untilConnected();
  private readonly languages = inject(LanguagesProvider);
  private readonly navigation = inject(Navigation);
  private readonly opened = inject(Opened);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  private readonly store = inject(GlobalStore);
  protected readonly labels = this.languages.section('FOLLOWHASHTAGS');
  protected readonly texts = ownTexts();
  protected readonly growLabels = this.languages.section('POPUPGROWNETWORK');
  protected readonly helpCircleOutline = helpCircleOutline;
  protected readonly longestBeside = LONGEST_BESIDE;

  /**
   * Both lists live as long as the page, so changing the segment loses neither additions nor
   * counts.
   */
  private readonly lists = { work: new ListedTags(), life: new ListedTags() };
  /**
   * The member can switch it freely, but a new value of the input sets it back.
   */
  protected readonly segment = linkedSignal(() => this.tagsSegment());
  private readonly list = computed(() => this.lists[this.segment()]);
  /**
   * The note counts followed tags, not listed ones, so it falls on an unfollow although the row
   * stays.
   */
  protected readonly segments = computed(() =>
    (['work', 'life'] as const).map(value => ({
      value,
      label: this.labels()[value],
      note: `${this.labels()['following']} (${this.lists[value].count()})`,
    })),
  );

  /**
   * Reading this before the first rendering would throw, so it is used only in answer to what the
   * member does.
   */
  private readonly searchBox = viewChild.required(SearchBox);
  protected readonly searchInput = signal('');
  protected readonly shown = computed(() => {
    // Names are compared in folded form and without the sign: `#BRI` finds `bridges`. A search of
    // blanks alone shows everything.
    const sought = folded(bareTag(this.searchInput()));
    const tags = this.list().tags();
    return sought.trim() ? tags.filter(({ hashtag }) => folded(hashtag.name).includes(sought)) : tags;
  });

  protected readonly loading = signal(false);
  /**
   * Undefined until the member picks an order, which also tells `ionViewDidEnter` that they have
   * begun to sort.
   */
  private sortBy: TagOrder | undefined;
  private isInFront = false;

  ngOnInit(): void {
    void this.initializeItems();
  }

  async ionViewDidEnter(): Promise<void> {
    this.isInFront = true;
    // Taken before the first wait, so that it covers the whole time until a popover might open.
    const isBusy = this.opened.sinceNow();
    // Awaited first, so that the two popovers never come up together.
    await this.tagsCategorization(isBusy);
    const { is_grow_ur_network_popup_on } = this.profile.me() ?? {};
    // `isInFront` is read after the wait, since the page may have been left by then. The costlier
    // `isBusy` is asked last, only when all else allows the popup.
    if (isOn(is_grow_ur_network_popup_on) && !this.editTag() && !this.sortBy && this.isInFront && !(await isBusy())) {
      await this.navigation.popover('PopupGrowNetworkPage', { isCheckbox: true });
    }
  }

  ionViewWillLeave(): void {
    this.isInFront = false;
  }

  private async initializeItems(): Promise<void> {
    // Tags handed over need no request, so this branch ends before anything is loaded.
    if (this.isExpand()) {
      // Profiles name only tags that the member who looks at them follows, or did when the profile was read.
      const asEntry = (tag: TagCount): HashtagEntry => ({
        hashtag: { ...tag, hashtag_group_type: '' },
        is_following: this.actions.isFollowed(tag.name) ?? true,
      });
      this.lists.work.take(this.workTags().map(asEntry));
      this.lists.life.take(this.lifeTags().map(asEntry));
      return;
    }
    await this.load(
      () => this.readOwn(),
      error => void this.overlays.toastFailure(error, AT_TOP),
    );
  }

  private async readOwn(): Promise<void> {
    this.loading.set(true);
    try {
      const { work_tags, life_tags } = await this.api.own(this.sortBy);
      this.lists.work.take(work_tags);
      this.lists.life.take(life_tags);
    } finally {
      // Also after a failure, or the page would go on looking busy.
      this.loading.set(false);
    }
  }

  /** Offers to sort tags that belong neither to work nor to life yet. */
  private async tagsCategorization(isBusy: () => Promise<boolean>): Promise<void> {
    // A failure counts as no tags: this offer is an extra and must not keep `ionViewDidEnter` from
    // going on.
    const tags_list = await this.api.uncategorised().catch(() => []);
    if (!tags_list.length || !this.isInFront || (await isBusy())) return;
    const answer = await this.navigation.popover('PopupCategorizeHashtagsPage', { tags_list, is_follow_tags: true });
    // Sorted tags may now belong to either list, so both are read anew. Closing the popup without
    // an answer changes nothing.
    if (answer && answer !== 'close') await this.initializeItems();
  }

  protected grownetworkPopup(): void {
    void this.navigation.popover('PopupGrowNetworkPage');
  }

  protected selectedSortedType(order: TagOrder): void {
    this.sortBy = order;
    // Reads again even if the order is the same as before.
    void this.initializeItems();
  }

  /** A blank or a comma completes a new tag. */
  protected search(text: string): void {
    // Has to come before a tag is added, because `add` turns the list round again to put the new
    // one on top.
    this.list().restoreOrder();
    const completed = this.isExpand() ? null : committedTags(text, tag => tag.trim());
    // If several tags are completed together, the last one is followed. An empty result gives
    // undefined, which becomes an empty tag and only clears the field.
    if (completed) void this.followWorkHashTag(completed.at(-1));
  }

  protected enter(): void {
    // Trimmed twice, as blanks may stand before the sign and also between it and the name.
    if (!this.isExpand()) void this.followWorkHashTag(bareTag(this.searchInput().trim()).trim());
  }

  /** Makes a tag of the group on the screen, which the member then follows. */
  private async followWorkHashTag(tag = ''): Promise<void> {
    // Emptied before the request, so the next tag can be typed while this one is on its way.
    this.searchBox().text.set('');
    if (tag.length < SHORTEST) return;
    const group = this.segment() === 'work' ? 'WORK' : 'LIFE';
    // The tag is listed and counted before the server has answered; `takeBack` undoes both.
    const takeBack = this.list().add(tag, group);
    try {
      await this.api.add(tag, group);
      // Counted only after success, so whoever watches this signal is not told of a refused tag.
      this.store.tagChanges.update(count => count + 1);
    } catch (error) {
      takeBack();
      // The refused tag returns to the field only if nothing new has been typed there, which it
      // would overwrite.
      if (!this.searchInput()) this.searchBox().text.set(tag);
      void this.overlays.toastFailure(error, AT_TOP);
    }
  }

  protected toggle(entry: HashtagEntry): void {
    // The list itself is passed along, so the change is made to its entry and its count together.
    void this.actions.toggle(this.list(), entry, ON_FOLLOW_PAGE);
  }

  /** Hands the cards of a tag to the page that wants to show them. */
  protected async filterByHashtag({ hashtag: { name }, is_following }: HashtagEntry): Promise<void> {
    // Obtained before the cards are fetched and asked afterwards, so a page no longer awaited is
    // not closed a second time.
    const isAwaited = this.navigation.awaited();
    const cards = await this.actions.cardsOf(name, this.labels()['getting_matching_cards']);
    // An empty array of cards is truthy and still closes the page with a result. Only a missing
    // one keeps it open.
    if (cards && (await isAwaited()))
      await this.close({ tag: name, followed: is_following, cards, segment: this.segment() });
  }
}
