/*
 * Prepares the head of a card for its template: the author's name and picture, the age of the card
 * and the way to the author's profile. The values derive from `item`, so another record in the
 * same place renews them.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ellipsisHorizontal } from 'ionicons/icons';
import { Clock } from '../../providers/clock';
import { Navigation } from '../../providers/navigation';
import { personName, personPicture } from '../../providers/persons';
import type { FeedItem } from '../../records/card';
import { displayTime } from '../../text/ages';
import { Icon } from '../layout/icon';
import { PersonPicture } from '../layout/person-picture';
import type { CardEntry } from './card-list';
import { CardMenu } from './card-menu';
import { CardPage } from './card-page';

/** Who wrote a card, from where and when, and the card's menu. */
@Component({
  selector: 'author-header',
  imports: [CardMenu, Icon, PersonPicture],
  templateUrl: './author-header.html',
  styleUrl: './author-header.css',
})
export class AuthorHeader {
  readonly item = input.required<FeedItem>();
  readonly entry = input.required<CardEntry>();

  /**
   * Kept uncalled: `age` calls it at each computation, together with the card's publishing time.
   */
  private readonly now = inject(Clock).now;
  private readonly page = inject(CardPage);
  private readonly navigation = inject(Navigation);
  private readonly nameOf = personName();
  protected readonly pictureOf = personPicture();
  /**
   * Fields are initialized from top to bottom, so `page` has to stand above this one.
   */
  protected readonly variant = this.page.variant;
  protected readonly more = ellipsisHorizontal;
  protected readonly author = computed(() => this.item().feed.user);
  protected readonly name = computed(() => this.nameOf(this.author().name));
  protected readonly age = computed(() => displayTime(this.item().feed.published_at, this.now()));

  /**
   * Nobody waits for the page change; the tap handler ends at once.
   */
  protected profileUser(): void {
    void this.navigation.push('ProfileUserPage', { id: this.author().id });
  }
}
