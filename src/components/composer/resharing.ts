import { inject, Injectable } from '@angular/core';
import { ProfileService } from '../../providers/profile';
import type { FeedItem } from '../../records/card';
import { reshareDraft } from './card-draft';
import type { ComposerPage } from './composer-page';

/** Shares a card again inside the community, always in the name of who wrote it first. */
@Injectable({ providedIn: 'root' })
export class Resharing {
  private readonly profile = inject(ProfileService);

  isInternal(item: FeedItem, page: ComposerPage): void {
    if (item.feed.type === 'Story.Article') return void page.shareShowcase(item);
    page.fill(reshareDraft(item, this.profile.me(), page.variant));
    page.scrollUp();
  }
}
