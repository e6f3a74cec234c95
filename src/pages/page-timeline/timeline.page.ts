import { Component, forwardRef, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { CardFeed } from '../../components/cards/card-feed';
import { CardList } from '../../components/cards/card-list';
import { CardPage } from '../../components/cards/card-page';
import { HOME_CARDS } from '../../components/cards/card-variants';
import { TabHeader } from '../../components/layout/tab-header';
import { CardApi } from '../../providers/card-api';
import { ProfileService } from '../../providers/profile';
import type { FeedItem, Story } from '../../records/card';
import type { MemberSummary } from '../../records/members';
import { sameMember } from '../../text/ids.ts';
import type { PageHooks } from '../page-hooks';

@Component({
  selector: 'page-timeline',
  imports: [CardFeed, IonContent, TabHeader],
  providers: [{ provide: CardPage, useExisting: forwardRef(() => TimelinePage) }],
  template: `
    <tab-header />
    <ion-content><card-feed /></ion-content>
  `,
})
export class TimelinePage extends CardPage implements PageHooks {
  /** A card to show alone, from a notification. */
  readonly storyId = input('');

  private readonly api = inject(CardApi);
  private readonly profile = inject(ProfileService);

  /** Shows this card alone, for a tapped notification. */
  readonly storyId = input('');

  readonly variant = HOME_CARDS;
  readonly list = new CardList(HOME_CARDS, async page => (await this.api.feed(page, '')).stories);

  ionViewWillEnter(): void {
    void this.list.first();
  }

  ownsResults(card: Story): boolean {
    return sameMember(this.profile.me()?.id, card.user.id);
  }

  people(_query: string): Promise<MemberSummary[]> {
    return Promise.resolve([]);
  }

  isInternal(_item: FeedItem): void {}

  reload(): void {
    void this.list.first();
  }

  scrollUp(): void {}
}
