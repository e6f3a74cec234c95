import { Component, input, output } from '@angular/core';
import type { RatingColour } from './rating-colour';

/** A rating from 0 to 10. Without a value the knob rests at the start. */
@Component({
  selector: 'rating-slider',
  template: `
    <input
      #slider
      type="range"
      min="0"
      max="10"
      step="1"
      [class]="colour() ?? ''"
      [style.--share.%]="(value() ?? 0) * 10"
      [value]="value() ?? 0"
      [disabled]="disabled()"
      [attr.aria-label]="label()"
      [attr.aria-valuetext]="(value() ?? '') + '/10'"
      (input)="moved.emit(+slider.value)"
      (pointerdown)="before = value()"
      (pointerup)="release(slider, $event)"
      (pointercancel)="moved.emit(before)"
    />
    <output aria-hidden="true">{{ value() }}/10</output>
  `,
  styleUrl: './rating-slider.css',
})
export class RatingSlider {
  readonly value = input.required<number | null>();
  readonly colour = input<RatingColour | null>(null);
  readonly label = input.required<string>();
  readonly disabled = input(false);
  /** Also gives the former value back, when the finger on the slider only scrolled the page. */
  readonly moved = output<number | null>();
  protected before: number | null = null;

  /** A tap at the start means a zero, though no value changes. On iPhones a tap further on changes none either. */
  protected release(slider: HTMLInputElement, { clientX }: PointerEvent): void {
    const { left, right, width } = slider.getBoundingClientRect();
    const way = slider.matches(':dir(rtl)') ? right - clientX : clientX - left;
    if (!this.disabled() && slider.value === '0' && way < width / 10) this.moved.emit(0);
  }
}
