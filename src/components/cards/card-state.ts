import { signal, type WritableSignal } from '@angular/core';
import type { Id } from '../../records/common';
import { TextBox } from '../writing/text-box';
import type { RatingColour } from './rating-colour';

interface OwnRating {
  value: number | null;
  notSure: boolean;
  /** The member took the rating back; resetting the controls must not ask again. */
  cancelled: boolean;
}

/** What the member does at one card of this page, kept while the page lives. */
interface CardView {
  /** Until the next first page, like the answers. */
  readonly descriptionOpen: WritableSignal<boolean>;
  readonly answersOpen: WritableSignal<boolean>;
  readonly topicsOpen: WritableSignal<boolean>;
  readonly reply: TextBox;
  readonly rating: WritableSignal<OwnRating>;
  /** The send button asks for a word on the rating. */
  readonly pulse: WritableSignal<boolean>;
}

/** View state beside the records: one set per page object. */
export class CardState {
  private readonly views = new Map<Id, CardView>();

  /** One poll option at a time is held, on the whole page. */
  readonly heldOption = signal<{ card: Id; option: Id } | null>(null);
  readonly sliderColour = signal<RatingColour | null>(null);

  of(id: Id): CardView {
    let view = this.views.get(id);
    if (!view) this.views.set(id, (view = newView()));
    return view;
  }

  /** The member is writing under a card of this page, or what was written there is still on its way. */
  get hasReply(): boolean {
    return [...this.views.values()].some(({ reply }) => !reply.isEmpty() || reply.sending.isBusy);
  }

  /** Whatever is long shows its beginning again, since a new first page has come. */
  fold(): void {
    for (const { descriptionOpen, answersOpen } of this.views.values()) {
      descriptionOpen.set(false);
      answersOpen.set(false);
    }
  }
}

const newView = (): CardView => ({
  descriptionOpen: signal(false),
  answersOpen: signal(false),
  topicsOpen: signal(false),
  reply: new TextBox(),
  rating: signal<OwnRating>({ value: null, notSure: false, cancelled: false }),
  pulse: signal(false),
});
