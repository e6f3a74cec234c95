import type { Signal } from '@angular/core';
import type { CommentReaction, SentText } from '../../providers/api/card-api';
import type { Reply } from '../../records/comments';
import type { Id } from '../../records/common';
import { isSameText } from '../writing/sending';
import type { TextBox } from '../writing/text-box';
import { type Entry, isPending, merged, reacted, replaced } from '../writing/entries';

/** What a thread stands on: the comments under a card, or the replies under one comment. */
interface ThreadPlace<T extends Reply> {
  /** Where the member writes into it. */
  box: TextBox;
  entries: Signal<Entry<T>[]>;
  /** The ids of all entries, also of those that haven't come yet. */
  known: () => Iterable<Id>;
  /** The member's own reactions to the entries. */
  reactions: Signal<Record<Id, CommentReaction>>;
  isMine(entry: Reply): boolean;
  change: (change: (entries: Entry<T>[]) => Entry<T>[]) => void;
  /** The member's reaction shows before the server knows it. */
  mark(id: Id, reaction: CommentReaction): void;
  read: () => Promise<T[]>;
  send: (sent: SentText) => Promise<T>;
  /** Answers how to take over the conversation as the server has it now. */
  react(id: Id, reaction: CommentReaction): Promise<() => void>;
  delete(id: Id): Promise<unknown>;
}

/** What members do in a conversation, the same for comments and for replies. */
export class Thread<T extends Reply> {
  private readonly place: ThreadPlace<T>;
  private latestReaction = 0;

  constructor(place: ThreadPlace<T>) {
    this.place = place;
  }

  get box(): TextBox {
    return this.place.box;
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

  async open(): Promise<void> {
    const latest = await this.place.read();
    this.place.change(shown => replaced(shown, latest));
  }

  async refresh(): Promise<void> {
    const latest = await this.place.read();
    const shown = this.entries();
    const known = new Set(shown.map(entry => entry.id));
    const isSending = shown.some(isPending);
    // An unknown own entry is most likely the one being sent; its own answer brings it.
    const news = latest.filter(entry => !isSending || known.has(entry.id) || !this.isMine(entry));
    this.place.change(shown => merged(shown, news));
  }

  /** Shows the text at once. Throws when it couldn't be sent; then nothing of it is left here. */
  post(sent: SentText, shown: T): Promise<void> {
    return this.box.sending.post(sent, shown, {
      ...this.place,
      isSame: (entry, sent) => this.isMine(entry) && isSameText(entry.description, entry.attachments, sent),
    });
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
    try {
      await this.place.delete(entry.id);
    } catch (error) {
      // Deleted already, by an answer that got lost or on another phone, it only has to go from here.
      const latest = await this.place.read().catch(() => null);
      if (!latest || latest.some(({ id }) => id === entry.id)) throw error;
    }
    this.place.change(entries => entries.filter(other => other.id !== entry.id));
  }
}
