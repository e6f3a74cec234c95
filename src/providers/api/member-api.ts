import { inject, Injectable } from '@angular/core';
import type { Id } from '../../records/common';
import type { MemberSummary } from '../../records/members';
import { Api, path } from './api';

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
}
