import { inject, Injectable } from '@angular/core';
import { GlobalStore } from '../../providers/global-store';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { Overlays } from '../../providers/overlays';

/** What a page says about following, in its own words. */
export interface FollowTexts {
  added: string;
  removed: string;
  failed: string;
}

/** What a tap on a tag does, whatever page it stands on. */
@Injectable({ providedIn: 'root' })
export class HashtagActions {
  private readonly api = inject(HashtagApi);
  private readonly overlays = inject(Overlays);
  private readonly store = inject(GlobalStore);

  /** Follows or unfollows a tag and says so. False when it was refused and everything is as before. */
  async followHashtag(tag: string, action: 'follow' | 'unfollow', texts: FollowTexts): Promise<boolean> {
    const follows = action === 'follow';
    try {
      await (follows ? this.api.follow([tag]) : this.api.unfollow(tag));
    } catch {
      await this.overlays.toast(texts.failed);
      return false;
    }
    this.store.tagChanges.update(count => count + 1);
    await this.overlays.toast(follows ? texts.added : texts.removed, { position: 'top' });
    return true;
  }
}
