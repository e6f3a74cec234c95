import { computed, signal } from '@angular/core';
import type { ChatMessage } from '../../records/chats';
import type { Id } from '../../records/common';

/** The messages that a member has marked, wherever they stand and whatever comes meanwhile. */
export class Selection {
  private readonly among: (ids: ReadonlySet<Id>) => ChatMessage[];
  private readonly marked = signal<ReadonlySet<Id>>(new Set());

  /** Oldest first. The mark of a message ends when it is deleted. */
  readonly messages = computed(() => this.among(this.marked()));
  readonly ids = computed<ReadonlySet<Id>>(() => new Set(this.messages().map(({ id }) => id)), {
    // Every message on the screen asks for them.
    equal: (before, now) => before.size === now.size && [...now].every(id => before.has(id)),
  });
  /** While it is, every tap marks. */
  readonly isOn = computed(() => this.ids().size > 0);

  /** `among` finds those of them that can still be read. */
  constructor(among: (ids: ReadonlySet<Id>) => ChatMessage[]) {
    this.among = among;
  }

  toggle(id: Id): void {
    this.marked.update(ids => (ids.has(id) ? new Set([...ids].filter(other => other !== id)) : new Set([...ids, id])));
  }

  /** Whatever is done with them, they are marked no longer. */
  take(): ChatMessage[] {
    const messages = this.messages();
    this.marked.set(new Set());
    return messages;
  }
}
