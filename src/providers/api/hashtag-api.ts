import { inject, Injectable } from '@angular/core';
import type { Id } from '../../records/common';
import type { HashtagEntry, HashtagRef, TagGroup, TagSearchResult } from '../../records/hashtags';
import type { MemberSummary } from '../../records/members';
import { toBase64 } from '../../text/encode';
import { Api, path } from './api';
import { GlobalStore } from '../global-store';

export type TagListName = 'FOLLOWED' | 'POPULAR' | 'NEW' | 'RECOMMENDED';
export type TagOrder = 'most_followed' | 'most_used' | 'most_recent';

/** Everything that is asked of the server about tags. Names are plain here. */
@Injectable({ providedIn: 'root' })
export class HashtagApi {
  private readonly api = inject(Api);
  private readonly language = inject(GlobalStore).language;

  /** On a zone's page the zone is named too. */
  follow(tags: readonly string[], zone?: Id): Promise<unknown> {
    const hashtags = tags.map(tag => this.ref(tag));
    return this.api.post('/user/hashtags/follow', { hashtags, ...(zone ? { zone_id: zone } : {}) });
  }

  unfollow(tag: string): Promise<unknown> {
    return this.api.post('/user/hashtags/unfollow', { hashtags: [this.ref(tag)] });
  }

  /** Makes a tag of the member's own, which the member then follows. */
  add(tag: string, group: TagGroup): Promise<unknown> {
    return this.api.post('/user/hashtags/add', {
      group_type: group,
      hashtags: [this.ref(tag)],
      hashtag_type: 'NORMAL',
    });
  }

  /** Puts each tag that has no category yet into this one. */
  categorise(tags: readonly { name: string; type: TagGroup | 'work' | 'life' | 'both' }[]): Promise<unknown> {
    const hashtags = tags.map(({ name, type }) => ({ ...this.ref(name), hashtag_type: type }));
    return this.api.post('/hashtags/edit/group_type', { hashtags });
  }

  /** Tags to offer for what is being typed; the most followed ones for nothing. */
  similar(query: string): Promise<string[]> {
    return this.api.post('/util/hashtags/similar/new', { query });
  }

  /** The community's tags, list by list. */
  directory(group: TagGroup, list: TagListName, text: string, page: number, size = 50): Promise<TagSearchResult> {
    return this.api.post('/util/search/hashtags', {
      search_string: toBase64(text),
      page,
      page_size: size,
      group_type: group,
      filter_by: list,
    });
  }

  /** Tags that the member made or follows and that belong neither to work nor to life yet. */
  async uncategorised(): Promise<HashtagEntry[]> {
    const answer = await this.api.get<{ uncategoriesed_tags?: HashtagEntry[] }>('/user/hashtags/uncategorised');
    return answer.uncategoriesed_tags ?? [];
  }

  /** What the member follows. */
  own(order?: TagOrder): Promise<{ work_tags: HashtagEntry[]; life_tags: HashtagEntry[] }> {
    return this.api.post('/user/hashtags/grow/profile', order ? { sort_by: order } : {});
  }

  ofCard(card: Id): Promise<HashtagEntry[]> {
    return this.api.post(path`/story/${card}/hashtags/list`);
  }

  /** Who writes most about a tag; masks among them. */
  influencers(tag: string): Promise<MemberSummary[]> {
    return this.api.get(path`/util/hashtags/influencers?hashtag=${toBase64(tag)}`);
  }

  /** The member no longer wants to be asked to follow more tags. */
  async stopGrowing(): Promise<void> {
    await this.api.post('/user/grow/network/popup');
  }

  /** A tag as requests name it. */
  ref(tag: string): HashtagRef {
    return { hashtag: toBase64(tag), language: this.language() };
  }
}
