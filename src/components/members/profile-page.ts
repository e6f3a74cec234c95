import { computed, Directive, inject, linkedSignal, type Signal, signal } from '@angular/core';
import { nextTry } from '../../device/network';
import { isRefusal, messageOf } from '../../providers/api/failure';
import { MemberApi } from '../../providers/api/member-api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import type { ParamsOf } from '../../providers/navigation';
import { onReturning } from '../../providers/on-returning';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { personName } from '../../providers/persons';
import { RoleLabels } from '../../providers/role-labels';
import type { FeedItem, Story } from '../../records/card';
import type { Id, ImageRef } from '../../records/common';
import type { TagCount, TagGroup } from '../../records/hashtags';
import type { MemberInfo, MemberProfile, OthersProfile } from '../../records/members';
import { HAS_LEFT, IS_SUSPENDED } from '../../records/refusals';
import { isBlank } from '../../text/blank';
import { sameMember } from '../../text/ids';
import { CardPage } from '../cards/card-page';
import { HashtagActions } from '../hashtags/hashtag-actions';
import type { PickedTag } from '../hashtags/tag-filter';
import { focusNext } from '../layout/focus-next';
import { acquaintances } from './acquaintances';
import type { ProfileVariant } from './profile-variants';

/** What the server says of members who have left, or were sent away. */
const HAVE_GONE = [HAS_LEFT, IS_SUSPENDED];

/** The cards of one tag stand in place of the profile. */
interface Filter {
  tag: string;
  followed: boolean;
  /** Nobody has a card with it. */
  isEmpty: boolean;
  /** The page of tags on which it was picked, to which closing it leads back. */
  from?: ParamsOf<'FollowHashTagsPage'>;
}

/** What the pages with a member's profile do alike: who it is, what both members share, the member's cards. */
@Directive()
export abstract class ProfilePage extends CardPage {
  /** Whose profile it is, exactly as the opener got the id: a mask is no member. */
  abstract readonly id: Signal<Id>;
  abstract readonly look: Signal<ProfileVariant>;
  protected abstract readonly picture: Signal<ImageRef | undefined>;

  protected readonly hashtags = inject(HashtagActions);
  private readonly languages = inject(LanguagesProvider);
  private readonly menu = inject(Menu);
  private readonly nameOf = personName();
  private readonly roleLabels = inject(RoleLabels);
  protected readonly focusNext = focusNext();
  protected readonly members = inject(MemberApi);
  protected readonly overlays = inject(Overlays);
  protected readonly store = inject(GlobalStore);

  protected readonly labels = computed(() => this.languages.section(this.variant.labels)());
  /** As the identity in use may see it. */
  protected readonly info = linkedSignal<number, MemberInfo | null>({
    source: this.store.identity,
    computation: () => null,
  });
  protected readonly isBlocked = linkedSignal(() => !!this.info()?.context.blocked);
  /** There is nobody to show, and the member has been told why. */
  protected readonly isLost = signal(false);
  protected readonly retry = computed(() => this.languages.noInternet().retry);
  protected readonly filter = signal<Filter | null>(null);
  /** A page of tags is open, and may hand back a filter. */
  private isPickingTag = false;

  override readonly known = acquaintances();

  protected readonly record: Signal<MemberProfile | OthersProfile | null> = computed(() =>
    this.look().isOwn ? this.profile.me() : (this.info()?.profile ?? null),
  );
  private readonly tags = computed(() => (this.look().isOwn ? this.profile.me() : this.info()));
  protected readonly workTags = computed<readonly TagCount[]>(() => this.tags()?.work_tags ?? []);
  protected readonly lifeTags = computed<readonly TagCount[]>(() => this.tags()?.life_tags ?? []);

  protected readonly title = computed(() => {
    const labels = this.labels();
    const record = this.record();
    if (this.look().isOwn) return labels['your_profile'];
    if (!record) return '';
    if (isBlank(record.name) && record.user_mode === 'AVATAR') return labels[this.look().namelessMask];
    return this.nameOf(record.name) + labels['profile'];
  });
  protected readonly heading = computed(() => {
    if (this.look().isOwn) return this.labels()['your_cards'];
    return this.labels()[this.record()?.gender === 'male' ? 'his_cards' : 'her_cards'];
  });
  /** The member could be blocked, and spoken to. */
  protected readonly isSomebodyElse = computed(() => {
    const me = this.profile.me();
    return !!me && !this.look().isOwn && !sameMember(this.id(), me.id);
  });
  protected readonly noCards = computed(() => {
    const filter = this.filter();
    if (!filter) return null;
    return filter.isEmpty ? this.label('no_cards') : '';
  });

  private asked: Promise<MemberInfo> | undefined;
  private blockTaps = 0;

  constructor() {
    super();
    // Before the page slides in: lines that come later push away what a finger is about to tap.
    void this.roleLabels.load();
    onReturning(() => this.tryAgain());
  }

  /** Reads who the member is. False when there is nobody to show. */
  protected abstract load(): Promise<boolean>;

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
    // Its cards went with the identity that looked for them.
    if (this.list.isForeign) this.filter.set(null);
    if (!this.filter() && !this.isPickingTag) void this.enter();
  }

  /** What a lost answer kept from the screen comes now, also below the note that the connection was lost. */
  private tryAgain(): void {
    const isMissing = this.isLost() || !this.list.isKnown();
    if (isMissing && this.isOnTop) void this.enter();
  }

  /** Nothing has come because of this. */
  protected tryLater(error: unknown): void {
    if (!isRefusal(error)) void nextTry().then(() => this.tryAgain());
  }

  protected readonly enter = once(async (): Promise<void> => {
    if (!this.roleLabels.labels().roles.length) void this.roleLabels.load();
    const isLoaded = await this.load();
    this.isLost.set(!isLoaded);
    if (!isLoaded || this.filter()) return;
    const { isForeign, isKnown } = this.list;
    if (isForeign || !isKnown()) void this.feed.first();
    else if (this.look().again === 'next-page') void this.feed.next();
    else if (this.feed.isAtTop) void this.feed.first();
  });

  /** Asks who the member is while the page still slides in: it would stand there empty for a moment. */
  protected askEarly(): void {
    if (this.info()) return;
    this.asked = this.members.info(this.id());
    // What went wrong is told once the page stands.
    this.asked.then(info => this.info.set(info)).catch(() => undefined);
  }

  protected async loadMember(): Promise<boolean> {
    const { blockTaps } = this;
    try {
      const asked = this.asked ?? this.members.info(this.id());
      this.asked = undefined;
      const info = await (this.info() ? asked : this.overlays.unlessQuick(this.labels()['getting_user'], asked));
      // What was asked before a tap doesn't know of it.
      this.info.set(blockTaps === this.blockTaps ? info : { ...info, context: { blocked: this.isBlocked() } });
      return true;
    } catch (error) {
      this.tryLater(error);
      // The page itself says that nothing has come, once the first words are gone.
      if (isRefusal(error) || !this.isLost()) void this.overlays.toastFailure(error);
      if (HAVE_GONE.includes(messageOf(error)) && this.isInFront) await this.navigation.pop();
      return false;
    }
  }

  protected readonly setBlocked = once(async (isBlocked: boolean): Promise<void> => {
    this.blockTaps++;
    this.isBlocked.set(isBlocked);
    try {
      await (isBlocked ? this.members.block(this.id()) : this.members.unblock(this.id()));
    } catch {
      this.isBlocked.set(!isBlocked);
    }
  });

  protected viewImage(): void {
    const url = this.picture()?.url;
    if (!url) return;
    const photos = [{ attachment_type: 'image' as const, url, name: '' }];
    void this.navigation.modal('PhotoViewerPage', { photos });
  }

  override ownsResults(card: Story): boolean | null {
    return this.look().isOwn ? super.ownsResults(card) : card.user.id === this.id();
  }

  /** Whose cards stand here, by the whole id. */
  protected get author(): Id {
    return (this.look().isOwn && this.profile.me()?.id) || this.id();
  }

  protected loadCards(page: number, after?: Id): Promise<FeedItem[]> {
    return this.members.collection(this.author, page, after);
  }

  /** Closing a filter reads the first page anyway. */
  override reload(): void {
    if (!this.filter()) super.reload();
  }

  /** The member's own cards with this tag. */
  override async openTag(tag: string, followed: boolean): Promise<void> {
    if (!this.filter()) this.list.keep();
    const filter = { tag, followed, isEmpty: false, from: this.filter()?.from };
    this.filter.set(filter);
    this.scrollUp();
    this.focusStrip();
    const cards = await this.hashtags.cardsOf(tag, this.label('getting_matching_cards'));
    if (!cards || this.filter() !== filter) return;
    if (!cards.length) this.filter.set({ ...filter, isEmpty: true });
    this.list.show(cards.filter(({ feed }) => feed.user.id === this.author));
  }

  protected closeFilterCard(): void {
    const from = this.filter()?.from;
    this.filter.set(null);
    this.list.clear();
    this.focusNext(() => this.element.querySelector('member-card'));
    void this.feed.first();
    this.profile.load().catch(() => undefined);
    if (from) void this.pickTag(from);
  }

  /** All tags of both lists, from which one may be picked. */
  protected showTags(group: TagGroup): void {
    void this.pickTag({
      tagsSegment: group === 'WORK' ? 'work' : 'life',
      isExpand: true,
      editTag: true,
      workTags: this.workTags(),
      lifeTags: this.lifeTags(),
    });
  }

  private async pickTag(from: ParamsOf<'FollowHashTagsPage'>): Promise<void> {
    // This page appears again before it hears what was picked.
    this.isPickingTag = true;
    const picked: PickedTag | undefined = await this.navigation.push('FollowHashTagsPage', from);
    this.isPickingTag = false;
    if (!picked) return void this.enter();
    const { tag, followed, cards, segment } = picked;
    this.filter.set({ tag, followed, isEmpty: !cards.length, from: { ...from, tagsSegment: segment } });
    this.scrollUp();
    this.focusStrip();
    this.list.show(cards);
  }

  /** Whatever was tapped has gone with the profile. */
  private focusStrip(): void {
    this.focusNext(() => this.element.querySelector('filter-strip h2'));
  }
}
