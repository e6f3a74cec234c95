/*
 * Loads two things for one card: the cards related to it and the tags it carries. Both loaders
 * read the same story id, and one private method starts them together, first when the view is
 * ready and again on entering if the list reports itself foreign. The page also offers itself as
 * the CardPage that the components inside it inject. A tap on a tag goes to the shared hashtag
 * actions, together with the tag list it belongs to.
 */
import { type AfterViewInit, Component, forwardRef, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { CardFeed } from '../../components/cards/card-feed';
import { CardList } from '../../components/cards/card-list';
import { CardPage } from '../../components/cards/card-page';
import { CARD_SERVICES } from '../../components/cards/card-services';
import { RELATED_CARDS } from '../../components/cards/card-variants';
import { HashtagActions, ON_RELATED_CARDS } from '../../components/hashtags/hashtag-actions';
import { TagChips } from '../../components/hashtags/tag-chips';
import { TagList } from '../../components/hashtags/tag-list';
import { BackFoot } from '../../components/layout/back-foot';
import { PageHeader } from '../../components/layout/page-header';
import { acquaintances } from '../../components/members/acquaintances';
import { CardApi } from '../../providers/api/card-api';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import { untilConnected } from '../../providers/until-connected';
import type { Needed } from '../../providers/navigation';
import { ownTexts } from '../../providers/own-texts';
import type { Id } from '../../records/common';
import type { HashtagEntry } from '../../records/hashtags';
import type { PageHooks } from '../page-hooks';

/** Cards that share #tags with another one. Its tags stand above them, to be followed. */
@Component({
  selector: 'page-viewby-hash-topics',
  imports: [BackFoot, CardFeed, IonContent, PageHeader, TagChips],
  providers: [{ provide: CardPage, useExisting: forwardRef(() => ViewbyHashTopicsPage) }, CARD_SERVICES],
  templateUrl: './viewby-hash-topics.page.html',
  styleUrl: './viewby-hash-topics.page.css',
})
export class ViewbyHashTopicsPage extends CardPage implements AfterViewInit, PageHooks {
  readonly storyId: Needed<Id> = input.required();

  private readonly actions = inject(HashtagActions);
  private readonly cards = inject(CardApi);
  private readonly hashtags = inject(HashtagApi);
  private readonly menu = inject(Menu);

  /**
   * The story id is read inside the function, since a required input throws when it is read before
   * it is bound, as it would be in a field initializer.
   */
  readonly list = new CardList(RELATED_CARDS, () => this.cards.related(this.storyId()));
  override readonly known = acquaintances();

  private readonly loadTopics = untilConnected();
  protected readonly topics = new TagList(async () => {
    const hashtags = await this.hashtags.ofCard(this.storyId());
    // The tags arrive in one piece, so the total is their own number: three tags give a
    // total_count of 3.
    return { hashtags, total_count: hashtags.length };
  });
  protected readonly labels = inject(LanguagesProvider).section('VIEWBYTOPIC');
  protected readonly texts = ownTexts();

  ngAfterViewInit(): void {
    this.load();
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
    // On the first entry ngAfterViewInit has already started the load. Coming back to a list that
    // isn't foreign keeps the cards and tags as they are.
    if (this.list.isForeign) this.load();
  }

  protected followUnfollow(topic: HashtagEntry): void {
    // The three texts are looked up at the tap, so they are in the language in use then.
    void this.actions.toggle(this.topics, topic, ON_RELATED_CARDS, {
      added: this.label('added_to_profile'),
      removed: this.label('removed_from_profile'),
      failed: this.label('something_went_wrong'),
    });
  }

  private load(): void {
    this.reload();
    // The tags go through their own untilConnected runner, apart from the reload of the cards, and
    // neither waits for the other.
    void this.loadTopics(() => this.topics.first());
  }
}
