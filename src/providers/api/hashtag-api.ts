import { inject, Injectable } from '@angular/core';
import type { HashtagRef } from '../../records/hashtags';
import { toBase64 } from '../../text/encode';
import { Api } from './api';
import { GlobalStore } from '../global-store';

/** Everything that is asked of the server about tags. Names are plain here. */
@Injectable({ providedIn: 'root' })
export class HashtagApi {
  private readonly api = inject(Api);
  private readonly language = inject(GlobalStore).language;

  follow(tags: string[]): Promise<unknown> {
    return this.api.post('/user/hashtags/follow', { hashtags: tags.map(tag => this.ref(tag)) });
  }

  unfollow(tag: string): Promise<unknown> {
    return this.api.post('/user/hashtags/unfollow', { hashtags: [this.ref(tag)] });
  }

  /** Puts each tag into its category. */
  categorise(tags: readonly { name: string; type: 'work' | 'life' | 'both' }[]): Promise<unknown> {
    const hashtags = tags.map(({ name, type }) => ({ ...this.ref(name), hashtag_type: type }));
    return this.api.post('/hashtags/edit/group_type', { hashtags });
  }

  /** Tags to offer for what is being typed; the most followed ones for nothing. */
  similar(query: string): Promise<string[]> {
    return this.api.post('/util/hashtags/similar/new', { query });
  }

  /** A tag as requests name it. */
  ref(tag: string): HashtagRef {
    return { hashtag: toBase64(tag), language: this.language() };
  }
}
