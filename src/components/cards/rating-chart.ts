/*
 * Draws the counts for the ratings 0 to 10 as an SVG bar chart, where the index in the input is
 * the rating. The geometry is worked out once in bars; the template draws from it, and the spoken
 * summary is built from the same bars.
 */
import { Component, computed, input } from '@angular/core';
import { ratingColour } from './rating-colour';

/**
 * From one bar's left edge to the next. The last starts at 1 + 10 × 22.5 = 226 and ends at 245,
 * within the view box of 248.
 */
const STEP = 22.5;
const HIGHEST = 118;

/** How often each rating from 0 to 10 was given. */
@Component({
  selector: 'rating-chart',
  template: `
    <svg viewBox="0 0 248 138" role="img" [attr.aria-label]="summary()">
      <line x1="0" x2="248" y1="118.5" y2="118.5" />
      @for (bar of bars(); track $index) {
        @if (bar.count) {
          <rect
            [attr.class]="bar.colour"
            [attr.x]="bar.x"
            [attr.y]="bar.top"
            [attr.height]="bar.height"
            width="19"
            rx="4"
          />
          <text class="count" [attr.class]="'count ' + bar.colour" [attr.x]="bar.x + 9.5" [attr.y]="bar.label">
            {{ bar.count }}
          </text>
        }
        <text [attr.x]="bar.x + 9.5" y="134">{{ $index }}</text>
      }
    </svg>
  `,
  styleUrl: './rating-chart.css',
})
export class RatingChart {
  readonly counts = input.required<readonly number[]>();

  protected readonly bars = computed(() => {
    // Missing entries become 0, so there are eleven bars even for an empty input.
    const counts = Array.from({ length: 11 }, (_, rating) => this.counts()[rating] ?? 0);
    // At least 1, or a chart without ratings would divide by zero.
    const most = Math.max(1, ...counts);
    return counts.map((count, rating) => {
      // Bars are scaled to the most frequent rating. With a highest count of 40, a count of 10 is
      // 29.5 high, and a count of 1 would be 2.95 but is raised to 5 to stay visible.
      const height = Math.max(5, (count / most) * HIGHEST);
      const top = HIGHEST - height;
      // The number stands inside the bar, 17 below its top. For a bar of height 5 that would be
      // 130, under the base line, so 114 is the limit.
      return { count, height, top, x: 1 + rating * STEP, label: Math.min(top + 17, 114), colour: ratingColour(rating) };
    });
  });
  protected readonly summary = computed(() =>
    this.bars()
      .flatMap(({ count }, rating) => (count ? [`${rating}/10: ${count}`] : []))
      .join(', '),
  );
}
