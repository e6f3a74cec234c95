import { inject, Injectable } from '@angular/core';
import { AppConfig } from '../../editions/app-config';
import { wait } from '../../device/waiting';
import { CardApi } from '../../providers/api/card-api';
import { MemberApi } from '../../providers/api/member-api';
import { CardStore } from '../../providers/card-store';
import { EventLog } from '../../providers/event-log';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import type { FeedItem, Story } from '../../records/card';
import type { ZoneChoice } from '../../records/zones';
import type { SharedLabels } from '../../text/labels';
import { refusalOf } from '../../text/lengths';
import { isAudienceMark, isTagged } from '../../text/tags';
import { utcMillis } from '../../text/times';
import { CLOCKS_DIFFER_MS, type FirstTry, Sending, WAITED_MS } from '../writing/sending';
import {
  type CardDraft,
  createRequest,
  isSameCard,
  originalOf,
  refusalOfLines,
  type SentCard,
  showcaseRequest,
} from './card-draft';
import type { Composer } from './composer';
import type { ComposerVariant } from './composer-variants';

/** Where a card goes: no zone stands for everybody who follows its tags. */
interface Audience {
  zone: ZoneChoice | null;
  tags: readonly string[];
}

const SCROLLING_MS = 500;

/** From the tap on SEND to the new card in its feed. */
@Injectable({ providedIn: 'root' })
export class Publishing {
  private readonly api = inject(CardApi);
  private readonly cards = inject(CardStore);
  private readonly eventLog = inject(EventLog);
  private readonly languages = inject(LanguagesProvider);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  private readonly store = inject(GlobalStore);
  private readonly members = inject(MemberApi);
  private readonly showcases = new Sending();

  async publish(composer: Composer): Promise<void> {
    // A tag doesn't need the blank that usually ends it.
    composer.tagChoice.enterTag();
    // Too long for one, it still stands in its field.
    if (composer.tagChoice.typed().trim()) return;
    const { title, tags } = composer.draft();
    const labels = this.labelsOf(composer);
    if (!title.text.trim()) return this.overlays.toast(labels['provide_title']);
    // In the middle it would lie on the #tags to tap.
    if (tags.every(isAudienceMark) && !isTagged(title.text)) {
      return this.overlays.toast(labels['to_post_the_card'], { position: 'top' });
    }
    const identity = this.store.identity();
    composer.scrollUp();
    // On their way while the page scrolls.
    const zones = composer.zones();
    await wait(SCROLLING_MS);
    // The member has turned back meanwhile.
    if (!composer.isOpen()) return;
    const audience = await this.popupListZones(composer, identity, zones);
    if (audience) await this.publishCard(composer, composer.draft(), audience);
  }

  /** A showcase isn't edited: it goes out again as it was received, and the card being written stays. */
  async createArticleCard(item: FeedItem, composer: Composer): Promise<void> {
    const identity = this.store.identity();
    const audience = await this.popupListZones(composer, identity, composer.zones());
    if (!audience) return;
    this.logCard('showcase');
    this.countShare(composer.variant.countsShareOf === 'original' ? originalOf(item.feed) : item.feed.id);
    const sent = { kind: 'showcase' as const, card: showcaseRequest(item, audience.zone?.id ?? '') };
    const send = (request_id: string) => this.api.shareShowcase({ ...sent.card, request_id });
    if (!(await this.send(composer, this.showcases, sent, send))) return;
    composer.scrollUp();
    composer.afterPublishing(audience.zone);
  }

  /** Nothing when the member closed the picker, in whatever way, or the zones to pick from got lost. */
  private async popupListZones(
    composer: Composer,
    identity: number,
    zones: Promise<ZoneChoice[]>,
  ): Promise<Audience | undefined> {
    let list: ZoneChoice[];
    try {
      list = await this.overlays.unlessQuick(this.labelsOf(composer)['loading'], zones);
    } catch (error) {
      void this.overlays.toastFailure(error);
      return undefined;
    }
    // Or has gone on to another page, on which this question makes no sense, or comes back from there as somebody else.
    if (!composer.isOnTop || identity !== this.store.identity()) return undefined;
    if (!list.length && !composer.variant.alwaysAsks) return { zone: null, tags: [] };
    const selectedZoneData = composer.pageZone();
    const options = { closesOutside: false, givesWay: true };
    const picked = await this.navigation.popover('PopupListZonesPage', { list, selectedZoneData }, options);
    if (!picked) return undefined;
    return picked.data.id ? { zone: picked.data, tags: picked.tags } : { zone: null, tags: [] };
  }

  private async publishCard(composer: Composer, draft: CardDraft, audience: Audience): Promise<void> {
    const { kind, title, reshare } = draft;
    const names = { post: composer.variant.postEvent, rate: 'review', poll: 'poll', ask: 'recommend' };
    this.logCard(names[kind]);
    const refusal = refusalOf(title, AppConfig.cardTitleTextLimit) ?? refusalOfLines(draft);
    if (refusal) return this.overlays.tell(refusal);
    if (reshare) this.countShare(reshare.originalId);
    const destination = { zoneId: audience.zone?.id ?? '', tags: audience.tags };
    const { kind: address, card } = createRequest(draft, destination, this.store.language());
    const send = (request_id: string) => this.api.publish(address, { ...card, request_id });
    if (!(await this.send(composer, composer.sending, { kind, card }, send))) return;
    // The back key closes the indicator; what was written since then is another card.
    if (composer.draft() === draft) composer.reset();
    composer.afterPublishing(audience.zone);
  }

  private async send(
    composer: Composer,
    sending: Sending,
    sent: SentCard,
    send: (request_id: string) => Promise<unknown>,
  ): Promise<boolean> {
    const delivery = {
      known: () => this.cards.ids(),
      send,
      find: (first: FirstTry) => this.findOwn(sent, first),
      persists: WAITED_MS,
    };
    try {
      await this.overlays.during(this.labelsOf(composer)['posting'], () => sending.deliver(sent, delivery));
      return true;
    } catch (error) {
      void this.overlays.toastFailure(error);
      return false;
    }
  }

  private async findOwn(sent: SentCard, { known, time }: FirstTry): Promise<FeedItem | undefined> {
    const me = this.profile.me() ?? (await this.profile.load());
    const latest = await this.members.collection(me.id);
    const isNew = ({ id, published_at }: Story) => !known.has(id) && utcMillis(published_at) > time - CLOCKS_DIFFER_MS;
    return latest.find(({ feed }) => isNew(feed) && isSameCard(feed, sent));
  }

  private labelsOf(composer: Composer): SharedLabels<ComposerVariant['labels']> {
    return this.languages.section(composer.variant.labels)();
  }

  private countShare(id: string): void {
    this.api.countShare(id, 'internal_share').catch(() => undefined);
  }

  private logCard(kind: string): void {
    this.eventLog.log('card_create', { content_type: 'card', user_id: this.profile.me()?.id, card_type: kind });
  }
}
