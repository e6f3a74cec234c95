/*
 * Fits the shared chat page to a zone: it supplies the channel, the tags, the people to mention
 * and the title, while the base class handles the messages. Reading the zone's record is the
 * centre: it renews title and picture, decides whether the member is outside, and moves the
 * listening to the zone's present channel. That reading follows each catching up and each refresh,
 * at once or after a pause.
 */
import { Component, computed, effect, forwardRef, inject, input, signal, untracked } from '@angular/core';
import { ChatBar } from '../../components/chat/chat-bar';
import { ChatPage } from '../../components/chat/chat-page';
import { ChatRoom } from '../../components/chat/chat-room';
import { ZONE_CHAT } from '../../components/chat/chat-variants';
import { TypedLink } from '../../components/writing/typed-link';
import { mentionable } from '../../components/members/mentionable';
import { wait } from '../../device/waiting';
import { isRefusal, SessionOver } from '../../providers/api/failure';
import { ZoneApi } from '../../providers/api/zone-api';
import { following } from '../../providers/following';
import type { Needed } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { ownTexts } from '../../providers/own-texts';
import type { Id } from '../../records/common';
import type { MemberSummary } from '../../records/members';
import { isInside, type Zone } from '../../records/zones';
import type { PageHooks } from '../page-hooks';

/** However much is written, the zone itself is read no more often. */
const LIVELY_MS = 2000;

/** The chat of a zone's members. */
@Component({
  selector: 'page-chat-stream-all',
  imports: [ChatBar, ChatRoom],
  providers: [{ provide: ChatPage, useExisting: forwardRef(() => ChatStreamAllPage) }, TypedLink],
  template: `
    <chat-bar [name]="title()" [picture]="picture()" (opened)="goToTimeline()" />
    <chat-room />
  `,
})
export class ChatStreamAllPage extends ChatPage implements PageHooks {
  readonly zoneId: Needed<Id> = input.required();
  /** What the opener knows of the zone, until its record has come. */
  readonly zonename = input('');
  readonly zoneImage = input('');
  readonly zone_websocket_channel = input('');

  private readonly mentionable = mentionable();
  private readonly overlays = inject(Overlays);
  private readonly ownTexts = ownTexts();
  private readonly zones = inject(ZoneApi);
  /**
   * Null until the first successful reading; title, picture and channel rest on the opener's
   * values until then.
   */
  private readonly zone = signal<Zone | null>(null);
  /** Only members of a zone read what is written there. */
  private readonly isOutside = signal(false);
  private readonly tags = signal<readonly string[]>([]);

  readonly variant = ZONE_CHAT;
  readonly place = computed(() => ({ kind: 'zone' as const, id: this.zoneId() }));
  override readonly topics = this.tags.asReadonly();
  /**
   * An empty name falls back to the opener's as well, which ?? would not do.
   */
  protected readonly title = computed(() => this.zone()?.name || this.zonename());
  protected readonly picture = computed(() => this.zone()?.image?.url || this.zoneImage());

  constructor() {
    super();
    // Whoever isn't in the zone finds no messages, or no new ones, and hears why.
    effect(() => {
      // Both must hold: being outside, and a refusal from the room. Whichever comes second
      // triggers the toast.
      const refusal = this.isOutside() && this.room().refusal();
      // Read untracked, or each new message would repeat the toast. A newest message means that
      // the member could read here before, so the words are about having left, not those of the
      // refusal.
      const wasInside = untracked(() => !!this.room().newest);
      if (refusal) void this.overlays.toast(wasInside ? this.ownTexts().out_of_zone : refusal);
    });
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Loaded on each entry and not waited for; loadTags reports its own failures.
    void this.loadTags();
  }

  override people(query: string): Promise<MemberSummary[]> {
    return this.mentionable(query, this.zoneId());
  }

  protected goToTimeline(): void {
    void this.navigation.push('ZoneTimelinePage', { id: this.zoneId() });
  }

  protected async findChannel(): Promise<string> {
    // The record goes before the opener's value, which may be out of date. The server is asked
    // when both are empty, and a zone without a channel gives an empty string.
    const known = this.zone()?.zone_websocket_channel || this.zone_websocket_channel();
    return known || ((await this.zones.zone(this.zoneId())).zone_websocket_channel ?? '');
  }

  protected override catchUp(): void {
    super.catchUp();
    void this.followZone();
  }

  protected override async refresh(): Promise<void> {
    // Kept for comparison after the refresh. If the newest message is still the same, something
    // else must have happened, perhaps a change in the zone, and its record is read at once. A new
    // message takes the slower way.
    const last = this.room().newest;
    await super.refresh();
    // Nobody says what has happened: beside the new message it may be something else, too.
    await (last === this.room().newest ? this.followZone() : this.followSoon());
  }

  /** Somebody may have left: then the zone goes on under another channel. */
  private readonly followZone = following(
    () => this.loadZone(),
    () => this.isInFront,
  );
  private readonly followSoon = once(async () => {
    // Waiting comes first, so that the one reading after 2000 ms also covers what happened in the
    // meantime.
    await wait(LIVELY_MS);
    await this.followZone();
  });

  private async loadZone(): Promise<void> {
    try {
      const zone = await this.zones.zone(this.zoneId());
      this.zone.set(zone);
      this.isOutside.set(!isInside(zone));
      // Somebody's leaving may have changed the channel, so each reading passes it on, even when
      // the member is outside.
      this.listen(zone.zone_websocket_channel ?? '');
    } catch (error) {
      // A refusal counts as being outside, but an ended session says nothing about membership.
      // Other failures leave the flag as it was.
      if (isRefusal(error) && !(error instanceof SessionOver)) this.isOutside.set(true);
      // Passed on, so that followZone learns of the failure, too.
      throw error;
    }
  }

  private async loadTags(): Promise<void> {
    try {
      // The names replace the former ones in one step; after a failure the old ones stay.
      this.tags.set((await this.zones.hashtags(this.zoneId())).map(({ hashtag }) => hashtag.name));
    } catch (error) {
      await this.overlays.toastFailure(error);
    }
  }
}
