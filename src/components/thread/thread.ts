import type { Signal } from '@angular/core';
import type { CommentReaction, SentText } from '../../providers/api/card-api';
import { Failure } from '../../providers/api/api';
import type { StoryViewerState } from '../../records/card';
import type { Reply } from '../../records/comments';
import type { Id } from '../../records/common';
import { splitMentions } from '../../text/mentions';
import { type Entry, merged, reacted, replaced, settled } from './entries';

/** What a thread stands on: the comments under a card, or the replies under one comment. */
export interface ThreadPlace<T extends Reply> {
  entries: Signal<Entry<T>[]>;
  /** The member's own reactions to the entries. */
  reactions: Signal<Record<Id, CommentReaction>>;
  isMine(entry: Reply): boolean;
  change(change: (entries: Entry<T>[]) => Entry<T>[]): void;
  /** The member's reaction shows before the server knows it. */
  mark(id: Id, reaction: CommentReaction): void;
  takeState(user: StoryViewerState): void;
  read(): Promise<T[]>;
  send(sent: SentText): Promise<{ entry: T; user: StoryViewerState }>;
  /** Answers how to take over the conversation as the server has it now. */
  react(id: Id, reaction: CommentReaction): Promise<() => void>;
  delete(id: Id): Promise<unknown>;
}

let count = 0;

/** What members do in a conversation, the same for comments and for replies. */
export class Thread<T extends Reply> {
  private readonly place: ThreadPlace<T>;
  private sending = 0;
  private latestReaction = 0;
  /** A text whose answer never came. The server may have stored it all the same. */
  private unanswered: { sent: SentText; known: Set<Id> } | undefined;

  constructor(place: ThreadPlace<T>) {
    this.place = place;
  }

  get entries(): Signal<Entry<T>[]> {
    return this.place.entries;
  }

  reactionTo(entry: Entry): CommentReaction | undefined {
    return this.place.reactions()[entry.id];
  }

  isMine(entry: Entry): boolean {
    return this.place.isMine(entry);
  }

  /** Failures stay silent: what is on the screen remains, and the next change asks again. */
  async open(): Promise<void> {
    const latest = await this.place.read().catch(() => null);
    if (latest) this.place.change(shown => replaced(shown, latest));
  }

  async refresh(): Promise<void> {
    const latest = await this.place.read().catch(() => null);
    if (!latest) return;
    const known = this.knownIds();
    // An unknown own entry is most likely the one being sent; its own answer brings it.
    const news = latest.filter(entry => !this.sending || known.has(entry.id) || !this.isMine(entry));
    this.place.change(shown => merged(shown, news));
  }

  /** Shows the text at once. Throws when it couldn't be sent; then nothing of it is left here. */
  async post(sent: SentText, shown: T): Promise<void> {
    const key = `sent ${++count}`;
    const known = this.knownIds();
    this.place.change(entries => [...entries, { ...shown, id: '', key }]);
    this.sending++;
    try {
      const stored = (await this.storedBefore(sent)) ?? (await this.send(sent, known));
      this.unanswered = undefined;
      this.place.change(entries => settled(entries, key, stored));
    } catch (error) {
      this.place.change(entries => entries.filter(entry => entry.key !== key));
      throw error;
    } finally {
      this.sending--;
    }
  }

  async react(entry: Entry<T>, reaction: CommentReaction): Promise<void> {
    const before = this.reactionTo(entry);
    if (before === reaction) return;
    this.place.change(entries =>
      entries.map(other => (other.id === entry.id ? reacted(other, before, reaction) : other)),
    );
    this.place.mark(entry.id, reaction);
    const request = ++this.latestReaction;
    try {
      const take = await this.place.react(entry.id, reaction);
      // An earlier answer doesn't know the later tap.
      if (request === this.latestReaction) take();
    } catch {
      // The reaction stays as the member left it.
    }
  }

  async delete(entry: Entry<T>): Promise<void> {
    await this.place.delete(entry.id);
    this.place.change(entries => entries.filter(other => other.id !== entry.id));
  }

  private async send(sent: SentText, known: Set<Id>): Promise<T> {
    try {
      const { entry, user } = await this.place.send(sent);
      this.place.takeState(user);
      return entry;
    } catch (error) {
      const isRefused = error instanceof Failure && error.status !== undefined;
      if (!isRefused) this.unanswered = { sent, known };
      throw error;
    }
  }

  /** When a text is sent again after its answer got lost, it may stand there already. */
  private async storedBefore(sent: SentText): Promise<T | undefined> {
    const { unanswered } = this;
    if (!unanswered || !isSame(unanswered.sent, sent)) return undefined;
    const latest = await this.place.read();
    return latest.find(entry => !unanswered.known.has(entry.id) && this.isMine(entry) && isSame(asSent(entry), sent));
  }

  private knownIds(): Set<Id> {
    return new Set(this.entries().map(entry => entry.id));
  }
}

function asSent({ description, attachments }: Reply): SentText {
  const text = splitMentions(description).map(part => (typeof part === 'string' ? part : `@[${part.id}]`));
  return {
    text: text.join(''),
    attachments: attachments.map(({ attachment_type: type, url, name }) => ({ type, url, name })),
  };
}

function isSame(a: SentText, b: SentText): boolean {
  const addresses = ({ attachments = [] }: SentText) => attachments.map(({ url }) => url).join('\n');
  return a.text.trim() === b.text.trim() && addresses(a) === addresses(b);
}
