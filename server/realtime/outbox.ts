import type { PushMessage } from '../../src/records/notifications.ts';
import type { Community } from '../community.ts';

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
    this.#event('cards', id, 'story_update', { data: { story_id: String(id) } });
  }

  /** A zone, its members or its chat have changed, or it has a new card. */
  zone(id: number): void {
    this.#event('zones', id, 'chat_update', { data: { chat_id: String(id) } });
  }

  chat(id: number): void {
    this.#event('chats', id, 'chat_update', { data: { chat_id: String(id) } });
  }

  /** A member's counts have changed; a `toast` also shows on the member's screen. */
  member(id: number, toast = ''): void {
    this.#event('members', id, 'auto', { meta: { action: toast ? 'TOAST' : 'COUNT' }, data: { message: toast } });
  }

  /** To every phone of the member. Who is suspended or has left reads nothing more. */
  push(memberId: number, text: string, message: Omit<PushMessage, 'tap'>): void {
    const phones = this.#community.db.column<string>(
      "SELECT platform FROM devices JOIN members ON members.id = member_id WHERE member_id = ? AND status = 'active'",
      [memberId],
    );
    if (phones.length)
      this.#later(() =>
        this.#community.print(`Push message to member ${memberId}: ${text} ${JSON.stringify(message)}`),
      );
  }

  /** An e-mail, or a text message when the address is a number. */
  mail(address: string, text: string): void {
    this.#later(() => this.#community.print(`Message to ${address}: ${text}`));
  }

  send(): void {
    for (const event of this.#events.values()) event();
    this.#events.clear();
  }

  #event(table: 'cards' | 'zones' | 'chats' | 'members', id: number, event: string, data: object): void {
    const channel = this.#community.db.value<string>(`SELECT channel FROM ${table} WHERE id = ?`, [id]);
    if (channel)
      this.#events.set(channel + JSON.stringify(data), () => this.#community.channels.send(channel, event, data));
  }

  #later(event: () => void): void {
    this.#events.set(`${this.#events.size}`, event);
  }
}
