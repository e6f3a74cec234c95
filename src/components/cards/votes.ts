import { inject, Injectable } from '@angular/core';
import { wait } from '../../device/waiting';
import { CardApi } from '../../providers/api/card-api';
import { CardStore } from '../../providers/card-store';
import { once } from '../../providers/once';
import { onItsWay } from '../../providers/on-its-way';
import { Overlays, type Question } from '../../providers/overlays';
import { personName } from '../../providers/persons';
import { ProfileService } from '../../providers/profile';
import { type FeedItem, isAnswered, isQuestion, type PollOption } from '../../records/card';
import { isPending, takeBackVote, vote } from '../../records/card-changes';
import { sameMember } from '../../text/ids';
import { desChange } from '../../text/mentions';
import { CardEvents } from './card-events';
import type { CardLabel } from './card-labels';
import { CardPage } from './card-page';

// On an answered question the dialog comes only after a moment, so that nobody votes in passing.
const SECOND_THOUGHT_MS = 1000;

/** Votes on polls, once, and for the answers to a question, once each. */
@Injectable()
export class Votes {
  private readonly api = inject(CardApi);
  private readonly cards = inject(CardStore);
  private readonly events = inject(CardEvents);
  private readonly overlays = inject(Overlays);
  private readonly page = inject(CardPage);
  private readonly nameOf = personName();
  private readonly profile = inject(ProfileService);

  /** A tap on an option. A second one on the same option only lets go of it. */
  async response(item: FeedItem, option: PollOption): Promise<void> {
    const me = this.profile.me();
    if (!me || isPending(option) || this.dialog.busy()) return;
    const { heldOption } = this.page.state;
    if (heldOption()?.option === option.id) return heldOption.set(null);
    const held = { card: item.feed.id, option: option.id };
    heldOption.set(held);

    if (!isAnswered(item.user)) return this.ask(item, option);
    if (!isQuestion(item.feed)) return this.refuse('voted_already');
    if (sameMember(option.user.id, me.id)) return this.refuseAnswer('cannot_vote', option);

    await wait(SECOND_THOUGHT_MS);
    const now = heldOption();
    if (now && now !== held) return;
    if (!this.page.isInFront) return heldOption.set(null);
    const hasVoted = this.current(item).user.user_responses.includes(option.id);
    return hasVoted ? this.refuseAnswer('already_voted_for_this', option) : this.ask(item, option);
  }

  private async ask(item: FeedItem, option: PollOption): Promise<void> {
    const { label } = this.page;
    const isOwn = sameMember(item.feed.user.id, this.profile.me()?.id);
    const answer = await this.dialog({
      title: isQuestion(item.feed) || isOwn ? this.authorOf(option) : label('your_voting_for'),
      message: desChange(option.name),
      buttons: { cancel: label('cancel'), vote: label('vote') },
    });
    if (answer === 'vote') await this.tapToVote(item, option);
  }

  /** The vote counts on the screen at once, and is taken back when the server refuses it. */
  private async tapToVote({ feed }: FeedItem, option: PollOption): Promise<void> {
    void this.events.log('poll_response', feed);
    this.cards.change(feed.id, item => vote(item, option.id));
    try {
      const isIn = await onItsWay(() => this.api.vote(feed.id, option.id, feed.poll_type ?? 'poll'));
      this.events.succeeded('vote');
      if (isIn) await this.cards.reread(feed.id);
    } catch (error) {
      this.cards.change(feed.id, item => takeBackVote(item, option.id));
      await this.overlays.tellFailure(error, { ok: this.page.label('OK') });
    }
  }

  /** Some pages quote the answer in place of a refusal. */
  private async refuseAnswer(reason: CardLabel, option: PollOption): Promise<void> {
    if (this.page.variant.answeredQuestion === 'refuse') return this.refuse(reason);
    const title = reason === 'cannot_vote' ? this.page.label('you_wrote') : this.authorOf(option);
    await this.tell(desChange(option.name), title);
  }

  private refuse(reason: CardLabel): Promise<void> {
    return this.tell(this.page.label(reason).trim());
  }

  private async tell(message: string, title?: string): Promise<void> {
    await this.dialog({ title, message, buttons: { ok: this.page.label('OK') } });
  }

  /** One at a time: a quick finger touches two options before the first dialog shows. */
  private readonly dialog = once(async (question: Question): Promise<string | undefined> => {
    const closesOutside = this.page.variant.dialogsClose;
    const answer = await this.overlays.ask({ ...question, closesOutside });
    // Every button lets go of the option, and so does the back key where no tap outside can have closed the dialog.
    if (answer || !closesOutside) this.page.state.heldOption.set(null);
    return answer;
  });

  private authorOf({ user }: PollOption): string {
    return `${this.nameOf(user.name)} ${this.page.label('wrote')}`;
  }

  private current(item: FeedItem): FeedItem {
    return this.cards.get(item.feed.id)() ?? item;
  }
}
