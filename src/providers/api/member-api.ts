import { inject, Injectable } from '@angular/core';
import type { FeedItem } from '../../records/card';
import type { Id } from '../../records/common';
import type { MemberInfo, MemberSummary, PeopleSearchResult } from '../../records/members';
import { toBase64 } from '../../text/encode';
import { Api, path } from './api';

/** The server takes no longer list of people in one request, and gives none. */
export const MOST_AT_ONCE = 1000;

/** Everything that is asked of the server about other members. */
@Injectable({ providedIn: 'root' })
export class MemberApi {
  private readonly api = inject(Api);

  /** The first few members to mention, the one who asks possibly among them. */
  async search(text = ''): Promise<MemberSummary[]> {
    const body = { page: 1, page_size: 7, search_string: text };
    return (await this.api.post<{ users: MemberSummary[] }>('/user/search', body)).users;
  }

  /** Members of a zone, or else of the whole community, whose name holds what was typed after an "@". */
  async mentionable(name: string, zone?: Id): Promise<MemberSummary[]> {
    const members = zone ? path`/zone/${zone}/search/people/autocomplete` : '/util/search/people/autocomplete';
    return (await this.api.post<{ users: MemberSummary[] }>(members, { search_string: name, page_size: 20 })).users;
  }

  /** The cards that exactly this identity has written, the latest first; `after` is the entry that was listed last. */
  async collection(id: Id, page = 1, after?: Id): Promise<FeedItem[]> {
    const behind = after ? path`&after=${after}` : '';
    const cards = path`/user/${id}/collection?page=${page}&page_size=5` + behind;
    return (await this.api.get<{ stories: FeedItem[] }>(cards, { headers: 'alt' })).stories;
  }

  info(id: Id): Promise<MemberInfo> {
    return this.api.get(path`/user/${id}/info`, { headers: 'alt' });
  }

  /** Blocks exactly the identity that the id names. */
  async block(id: Id): Promise<void> {
    await this.api.get(path`/user/${id}/block`, { headers: 'alt' });
  }

  async unblock(id: Id): Promise<void> {
    await this.api.get(path`/user/${id}/unblock`, { headers: 'alt' });
  }

  /**
   * Members of the community, or those who could still be invited into a zone. A "+" in the text joins two texts, which must
   * both be found.
   */
  async directory(text: string, page: number, zone?: Id, page_size?: number): Promise<PeopleSearchResult> {
    const [first, second] = text.split('+');
    const [path, search] =
      second === undefined ? this.plainSearch(text, page, zone) : this.jointSearch([first, second], page, zone);
    const found = await this.api.post<Partial<PeopleSearchResult>>(path, page_size ? { ...search, page_size } : search);
    return { users: [], name: [], company_name: [], designation: [], location: [], ...found };
  }

  /** The same lists to their end, of those who could be invited into a zone. */
  async wholeDirectory(text: string, zone: Id): Promise<PeopleSearchResult> {
    const whole = await this.directory(text, 1, zone, MOST_AT_ONCE);
    for (let page = 2, last = whole; last.users.length; page++) {
      last = await this.directory(text, page, zone, MOST_AT_ONCE);
      for (const list of ['users', 'name', 'company_name', 'designation', 'location'] as const) {
        whole[list].push(...last[list]);
      }
    }
    return whole;
  }

  private plainSearch(text: string, page: number, zone?: Id): [string, object] {
    return zone
      ? [path`/zone/${zone}/search/people`, { search_string: text, page, page_size: 15 }]
      : ['/util/search/people', { search_string: toBase64(text), page, page_size: 50, people_type: 'my_network' }];
  }

  private jointSearch([first, second]: [string, string], page: number, zone?: Id): [string, object] {
    return [
      zone ? path`/zone/${zone}/condition/search/people` : '/util/conditional/search/people',
      { search_string_1: first, search_string_2: second, page, page_size: 30 },
    ];
  }

  /** Invites people into the community by e-mail and returns what the server says about it. */
  async invite(emails: readonly string[], request_id?: string): Promise<string> {
    return (await this.api.post<{ message: string }>('/user/member/invite', { emails, request_id })).message;
  }
}
