import type { PushMessage } from '../../src/records/notifications.ts';
import type { Community } from '../community.ts';
import { listValue } from '../data/database.ts';

/**
 * What a request tells others. It is collected while the request runs and sent after its changes are stored,
 * so nobody hears of what didn't happen, and whoever reads on an event finds the new state.
 */
export class Outbox {
  #community: Community;
  #events = new Map<string, () => void>();

  constructor(community: Community) {
    this.#community = community;
  }

  /** A card, its comments or its counts have changed. */
  card(id: number): void {
    this.#event('cards', [id], 'story_update', { data: { story_id: String(id) } });
  }

  /** A zone, its members or its chat have changed, or it has a new card. */
  zone(id: number): void {
    this.#event('zones', [id], 'chat_update', { data: { chat_id: String(id) } });
  }

  chat(id: number): void {
    this.#event('chats', [id], 'chat_update', { data: { chat_id: String(id) } });
  }

  /** The counts of these members have changed; a `toast` also shows on their screens. */
  members(ids: number[], toast = ''): void {
    const count = { meta: { action: 'COUNT' }, data: { message: '' } };
    const data = toast ? { meta: { action: 'TOAST' }, data: { message: toast } } : count;
    // Nobody reads the same line twice.
    this.#event('members', ids, 'auto', data, count);
  }

  /** To every phone of these members. Who is suspended or has left reads nothing more. */
  push(ids: number[], text: string, message: Omit<PushMessage, 'tap' | 'member_id'>): void {
    const reached = this.#community.db.column<number>(
      `SELECT id FROM members WHERE id IN (SELECT value FROM json_each(?)) AND status = 'active'
        AND id IN (SELECT member_id FROM devices)`,
      [listValue(ids)],
    );
    for (const id of reached) {
      const data = JSON.stringify({ ...message, member_id: String(id) });
      this.#later(() => this.#community.print(`Push message to member ${id}: ${text} ${data}`));
    }
  }

  /** An e-mail, or a text message when the address is a number. */
  mail(address: string, text: string): void {
    this.#later(() => this.#community.print(`Message to ${address}: ${text}`));
  }

  /**
   * Does `work` a little later, as a change of its own. For what reaches the member behind a mask: the time of an answer, taken
   * often enough, would tell whose it is.
   */
  afterwards(name: string, work: (outbox: Outbox) => void): void {
    const community = this.#community;
    this.#later(() =>
      community.afterwards.add(name, () => {
        const outbox = new Outbox(community);
        try {
          community.db.transaction(() => work(outbox));
          outbox.send();
        } catch (error) {
          community.print(`Somebody behind a mask wasn't told: ${error}`);
        }
      }),
    );
  }

  send(): void {
    for (const event of this.#events.values()) event();
    this.#events.clear();
  }

  /** A zone may have all members of the community, so their channels are read together. */
  #event(
    table: 'cards' | 'zones' | 'chats' | 'members',
    ids: number[],
    event: string,
    data: object,
    again = data,
  ): void {
    const channels = this.#community.db.column<string>(
      `SELECT channel FROM ${table} WHERE id IN (SELECT value FROM json_each(?))`,
      [listValue(ids)],
    );
    const words = JSON.stringify([channels, data]);
    this.#events.set(words, () => this.#community.channels.send(channels, event, data, again));
  }

  #later(event: () => void): void {
    this.#events.set(`${this.#events.size}`, event);
  }
}
