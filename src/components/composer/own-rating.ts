/*
 * Lets the writer switch on a rating of their own and set it with a slider. Nothing is stored here
 * but the colour: switch and slider write to the ownRating field of the composer's draft, and the
 * view follows from there. A draft that is replaced therefore shows its own rating at once.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { LanguagesProvider } from '../../providers/languages';
import { type RatingColour, sliderColour } from '../cards/rating-colour';
import { RatingSlider } from '../cards/rating-slider';
import { Composer } from './composer';
import { partOf } from './part-of';

/** Who asks for ratings may begin with an own one. */
@Component({
  selector: 'own-rating',
  imports: [RatingSlider],
  template: `
    <label>
      <span class="caps">{{ name() }}</span>
      <input type="checkbox" role="switch" [checked]="rating().on" (change)="reviewTypeSelect()" />
    </label>
    @if (rating().on) {
      <rating-slider [value]="rating().value" [colour]="colour()" [label]="name()" (moved)="slidingMethod($event)" />
    }
  `,
  styles: `
    label {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 12px;
      min-height: 44px;
    }
  `,
})
export class OwnRating {
  private readonly composer = inject(Composer);
  private readonly labels = inject(LanguagesProvider).section(this.composer.variant.labels);
  protected readonly rating = partOf(this.composer.draft, 'ownRating');
  protected readonly name = computed(() => `${this.labels()['share']} ${this.labels()['own_rating']}`);
  protected readonly colour = linkedSignal<number | null, RatingColour | null>({
    source: () => this.rating().value,
    // The colour may depend on the one before, so that is passed along; a value of null clears it,
    // and the next value starts without one.
    computation: (value, before) => (value === null ? null : sliderColour(value, before?.value ?? null)),
  });

  /**
   * The value outlives switching off: 7 is still there when the switch goes on again.
   */
  protected reviewTypeSelect(): void {
    this.rating.update(({ on, value }) => ({ on: !on, value }));
  }

  /**
   * Replaces both parts of the field; the slider is only drawn while the switch is on, so that
   * stays true.
   */
  protected slidingMethod(value: number | null): void {
    this.rating.set({ on: true, value });
  }
}
