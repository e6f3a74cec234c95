import { Component, input, output } from '@angular/core';

export interface Segment<T> {
  value: T;
  label: string;
  /** A smaller second line. */
  note?: string;
}

/** Which of two groups, or of a few lists, a page shows. A tap on the chosen one is told too: it may read itself afresh. */
@Component({
  selector: 'segments',
  host: { '[class]': 'look()' },
  template: `
    @for (segment of segments(); track segment.value) {
      <button type="button" [attr.aria-pressed]="segment.value === chosen()" (click)="tapped.emit(segment.value)">
        {{ segment.label }}
        @if (segment.note) {
          <small>{{ segment.note }}</small>
        }
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      margin: 0 8px 12px;
    }
    button {
      position: relative;
      display: grid;
      flex: 1;
      place-content: center;
      min-width: min-content;
      min-height: 44px;
      padding: 4px 8px;
      text-align: center;
    }
    small {
      font: var(--type-small);
    }
    [aria-pressed='true'] {
      color: var(--accent);
    }

    :host.pill {
      gap: 4px;
      padding: 4px;
      border-radius: 26px;
      background: var(--tab);
      font: var(--type-text);
      font-weight: 600;

      button {
        border-radius: 22px;
        transition: background-color var(--ease);
      }
      [aria-pressed='true'] {
        background: var(--card);
        box-shadow: 0 1px 2px rgb(12 32 38 / 10%);
      }
    }

    :host.line {
      color: var(--ink-2);
      font: var(--type-second);
      font-weight: 600;
      letter-spacing: var(--caps-spacing);

      [aria-pressed='true']::after {
        position: absolute;
        inset: auto 0 0;
        height: 3px;
        background: var(--accent);
        content: '';
      }
    }
  `,
})
export class Segments<T extends string> {
  readonly segments = input.required<readonly Segment<T>[]>();
  readonly chosen = input.required<T>();
  /** The first for two groups, the second for the lists inside one. */
  readonly look = input<'pill' | 'line'>('pill');
  readonly tapped = output<T>();
}
