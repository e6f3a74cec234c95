import { Component, computed, DestroyRef, inject, input } from '@angular/core';
import type { FeedItem } from '../../records/card';
import { CardPage } from './card-page';
import { RatingSlider } from './rating-slider';
import { Ratings } from './ratings';

// The finger rests, so this is the value that is meant.
const AT_REST_MS = 1500;

/** The slider and the way out for those who can't say. */
@Component({
  selector: 'rating-input',
  imports: [RatingSlider],
  templateUrl: './rating-input.html',
  styleUrl: './rating-input.css',
})
export class RatingInput {
  readonly item = input.required<FeedItem>();

  protected readonly page = inject(CardPage);
  protected readonly label = this.page.label;
  private readonly ratings = inject(Ratings);
  protected readonly rating = computed(() => this.page.state.of(this.item().feed.id).rating);
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
  }

  protected slide(value: number | null): void {
    this.rating().update(rating => ({ ...rating, value }));
    clearTimeout(this.timer);
    if (value !== null) this.rest(value);
  }

  protected tick(notSure: boolean): void {
    clearTimeout(this.timer);
    void this.ratings.updateCheckbox(this.item(), notSure);
  }

  /** The question waits for a member who has gone on meanwhile. */
  private rest(value: number): void {
    this.timer = setTimeout(() => {
      if (this.page.isInFront) void this.ratings.myMethod(this.item(), value);
      else this.rest(value);
    }, AT_REST_MS);
  }
}
