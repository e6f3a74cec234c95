import { Component, computed, inject, input } from '@angular/core';
import { personName, personPicture } from '../../providers/persons';
import type { FeedItem } from '../../records/card';
import { scrollCommentDesp } from '../../text/attachment-line';
import { desChange, segments } from '../../text/mentions';
import { Icon } from '../layout/icon';
import { PersonPicture } from '../layout/person-picture';
import { KIND_ICONS } from '../media/kind-icons';
import { CardActions } from './card-actions';
import { CardPage } from './card-page';
import { CardText } from '../writing/card-text';

const SECONDS_EACH = 4;
/** The part of that time in which a comment stands still and can be read. */
const REST = 0.85;

/** What was said last under a card. One comment stands still, several pass by; a tap opens the conversation. */
@Component({
  selector: 'latest-comments',
  imports: [CardText, Icon, PersonPicture],
  templateUrl: './latest-comments.html',
  styleUrl: './latest-comments.css',
})
export class LatestComments {
  readonly item = input.required<FeedItem>();

  protected readonly nameOf = personName();
  protected readonly pictureOf = personPicture();
  protected readonly actions = inject(CardActions);
  protected readonly page = inject(CardPage);
  /** In rem: it grows with the letters. */
  protected readonly window = this.page.variant.commentsWindow / 16;
  protected readonly rows = computed(() =>
    this.item().feed.latest_comments.map(comment => {
      const line = scrollCommentDesp(comment);
      return {
        comment,
        line: line?.text,
        icon: line && KIND_ICONS[line.kind],
        hasLink: segments(comment.description).some(({ kind }) => kind === 'link'),
      };
    }),
  );
  protected readonly spoken = computed(() =>
    this.rows()
      .map(({ comment, line }) => `${this.nameOf(comment.user.name)} ${line ?? desChange(comment.description)}`)
      .join('\n'),
  );
  protected readonly passes = computed(() => this.rows().length > 1);
  /** The first one stands there once more, so that the last is followed by it. */
  protected readonly shown = computed(() => (this.passes() ? [...this.rows(), this.rows()[0]] : this.rows()));
  protected readonly round = computed(() => this.rows().length * SECONDS_EACH);
  protected readonly pace = computed(() => {
    const count = this.rows().length;
    const stops = this.rows().map((_, at) => {
      const risen = at / count;
      return `${risen} ${risen * 100}% ${((at + REST) / count) * 100}%`;
    });
    return `linear(${stops.join()}, 1)`;
  });
}
