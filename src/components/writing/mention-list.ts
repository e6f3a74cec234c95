import { afterRenderEffect, Component, ElementRef, inject, input, output } from '@angular/core';
import type { MemberSummary } from '../../records/members';
import { controlNames } from '../../providers/control-names';
import { PersonPicture } from '../layout/person-picture';

/** Whom a text may mention, or a #tag without its sign. */
export type Offer = MemberSummary | string;

/** Fewer px show nobody. */
const ROW = 48;

/** Members to mention while an "@" is being typed, and tags while it is a "#". */
@Component({
  selector: 'mention-list',
  imports: [PersonPicture],
  host: { id: 'mention-list', role: 'listbox', '[attr.aria-label]': 'names().suggestions' },
  template: `
    @for (one of offers(); track $index) {
      <!-- The field keeps the keyboard open, so the tap must not take its focus. -->
      <button
        type="button"
        role="option"
        tabindex="-1"
        [id]="'mention-' + $index"
        [attr.aria-selected]="$index === chosen()"
        (mousedown)="$event.preventDefault()"
        (click)="picked.emit(one)"
      >
        @if (typeof one === 'string') {
          <span class="two-lines" dir="auto">#{{ one }}</span>
        } @else {
          <person-picture [picture]="one.profile_image" [size]="32" />
          <span class="name two-lines" dir="auto">{{ one.name }}</span>
        }
      </button>
    }
  `,
  styles: `
    :host {
      display: block;
      max-height: 190px;
      padding: 4px 0;
      border: 1px solid var(--line);
      border-radius: var(--radius-field);
      background: var(--card);
      box-shadow: var(--shadow);
      overflow-y: auto;
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 48px;
      padding: 6px 12px;
      font: var(--type-text);
    }
    [aria-selected='true'] {
      outline: 2px solid var(--accent);
      outline-offset: -2px;
    }
    .name {
      text-transform: capitalize;
    }
  `,
})
export class MentionList {
  readonly offers = input.required<readonly Offer[]>();
  /** The place of the one that the arrow keys of the field have come to. */
  readonly chosen = input.required<number>();
  /** Where it opens if there is room on both sides of the field. */
  readonly below = input.required<boolean>();
  readonly picked = output<Offer>();

  protected readonly names = controlNames();

  constructor() {
    const { nativeElement: list } = inject<ElementRef<HTMLElement>>(ElementRef);
    /** What shows of it there: the page's header may cover it, what stays in sight below the header, or the keyboard. */
    const room = (isBelow: boolean): number => {
      list.classList.toggle('below', isBelow);
      const { top, bottom, left, width, height } = list.getBoundingClientRect();
      const isCovered = (depth: number) => {
        const y = isBelow ? bottom - depth : top + depth;
        return !list.contains(document.elementFromPoint(left + width / 2, y));
      };
      let covered = 0;
      while (covered < height && isCovered(covered + 2)) covered += 8;
      return Math.max(height - covered, 0);
    };
    afterRenderEffect(() => {
      if (this.chosen() >= 0) list.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'nearest' });
    });
    afterRenderEffect(() => {
      // Its height changes with them.
      this.offers();
      list.style.maxHeight = '';
      const here = room(this.below());
      if (here === list.getBoundingClientRect().height) return;
      const there = room(!this.below());
      const most = there > here ? there : room(this.below());
      if (most >= ROW) list.style.maxHeight = `${most}px`;
    });
  }
}
