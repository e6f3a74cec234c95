/*
 * Works out from one card's record which actions its row offers and whether each looks used. The
 * template gets this as one computed object, where `false` stands for an action that is left out.
 * Whether the topics are open lives in the page's state under the card's id, not in this
 * component.
 */
import { Component, computed, ElementRef, inject, input } from '@angular/core';
import {
  arrowRedoOutline,
  chatbubble,
  chatbubbleOutline,
  thumbsDown,
  thumbsDownOutline,
  thumbsUp,
  thumbsUpOutline,
} from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { type FeedItem, mayShare } from '../../records/card';
import { type Flag, isOn } from '../../records/common';
import { focusNext } from '../layout/focus-next';
import { Icon } from '../layout/icon';
import { CardActions } from './card-actions';
import { CardPage } from './card-page';
import { Reactions } from './reactions';

/** Like, dislike, comments and share, each over its count. */
@Component({
  selector: 'action-row',
  imports: [Icon],
  templateUrl: './action-row.html',
  styleUrl: './action-row.css',
})
export class ActionRow {
  /**
   * Required inputs throw when read before they are bound, so the class reads it in computed
   * values and handlers, not in field initializers.
   */
  readonly item = input.required<FeedItem>();

  protected readonly names = controlNames();
  protected readonly page = inject(CardPage);
  protected readonly reactions = inject(Reactions);
  protected readonly actions = inject(CardActions);
  private readonly focusNext = focusNext();
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly icons = { arrowRedoOutline, chatbubble, chatbubbleOutline };

  /**
   * With `liked` 0 the member gets a like button, with `liked` undefined the entry is `false`. A
   * discovery card has neither a dislike nor topics to fold.
   */
  protected readonly columns = computed(() => {
    const { feed, user } = this.item();
    const isDiscover = feed.type === 'Story.Discover';
    return {
      like: known(user.liked) && { on: isOn(user.liked), icon: isOn(user.liked) ? thumbsUp : thumbsUpOutline },
      dislike: !isDiscover &&
        known(user.disliked) && {
          on: isOn(user.disliked),
          icon: isOn(user.disliked) ? thumbsDown : thumbsDownOutline,
        },
      comments: known(user.commented) && {
        on: isOn(user.commented),
        icon: isOn(user.commented) ? chatbubble : chatbubbleOutline,
      },
      share: mayShare(this.item()),
      foldTopics: !isDiscover && this.page.state.of(feed.id).topicsOpen(),
    };
  });

  /**
   * Closing also turns `foldTopics` false. The new target of the focus is found by a function,
   * inside the `article` around this row.
   */
  protected viewAllTopics(): void {
    this.page.state.of(this.item().feed.id).topicsOpen.set(false);
    this.focusNext(() => this.host.closest('article')?.querySelector('card-topics .more'));
  }
}

/** A record without the flag offers no such action. */
const known = (flag: Flag | undefined): boolean => flag === 0 || flag === 1 || typeof flag === 'boolean';
