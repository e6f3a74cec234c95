/*
 * Shows the chosen tags as chips, the first five only until the list is opened. `TagChoice` owns
 * both the tags and the open state, so this component keeps no copy: it derives what to show, asks
 * the choice to delete a tag, and hands a tag to be edited to its parent. Deleting takes the
 * pressed button away with its chip, so the focus is then sent to a neighbour.
 */
import { Component, computed, ElementRef, inject, input, output } from '@angular/core';
import { close } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { focusNext } from '../layout/focus-next';
import { Icon } from '../layout/icon';
import { MoreChip } from './more-chip';
import type { TagChoice } from './tag-choice';

/**
 * Used by both `more` and `shown`, which have to agree on where the list is cut.
 */
const FIRST = 5;

/** The #tags chosen so far: a tap on the name edits one, the cross takes it out. */
@Component({
  selector: 'chosen-tags',
  imports: [Icon, MoreChip],
  host: { class: 'chips' },
  template: `
    @for (tag of shown(); track tag) {
      <span class="chip chosen">
        <button type="button" class="name" (click)="edited.emit(tag)">
          @if (icon()) {
            <app-icon [icon]="icon()" aria-hidden="true" />
          }
          <span class="two-lines" dir="auto">#{{ tag }}</span>
        </button>
        <button
          type="button"
          class="remove"
          [attr.aria-label]="names().remove + ' #' + tag"
          (click)="remove(tag, $index)"
        >
          <app-icon [icon]="closeIcon" aria-hidden="true" />
        </button>
      </span>
    }
    @if (more() > 0) {
      <more-chip [count]="more()" [(open)]="choice().showsAll" />
    }
  `,
  styles: `
    :host:empty {
      display: none;
    }
    .chosen {
      gap: 0;
      padding-inline-end: 0;
    }
    .name {
      display: flex;
      align-items: center;
      gap: 4px;
      text-transform: var(--tag-case, none);
    }
    .chosen button {
      position: relative;
      min-width: 0;
    }
    /* 36 high to the eye, 44 to the finger. */
    .chosen button::after {
      position: absolute;
      inset: -12px 0;
      content: '';
    }
    .chosen .remove {
      flex: none;
      display: grid;
      place-items: center;
      width: 36px;
    }
  `,
})
export class ChosenTags {
  readonly choice = input.required<TagChoice>();
  /** Stands before each name. */
  readonly icon = input('');
  /**
   * Carries the name only; a tap on it leaves the choice as it is, and the listener has to act.
   */
  readonly edited = output<string>();

  private readonly focusNext = focusNext();
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly names = controlNames();
  protected readonly closeIcon = close;
  /**
   * With 7 tags this is 2, with 3 it is -2, and the template shows the chip only above 0. It
   * doesn't depend on `showsAll`, so the chip stays in the opened list as the way to close it.
   */
  protected readonly more = computed(() => this.choice().chosen().length - FIRST);
  protected readonly shown = computed(() => {
    const { chosen, showsAll } = this.choice();
    return showsAll() ? chosen() : chosen().slice(0, FIRST);
  });

  /** The focus goes on to the next tag, after the last one to the field above. */
  protected remove(tag: string, place: number): void {
    this.choice().deleteHashTag(tag);
    // Counts on the deleted chip being gone when the buttons are looked up, as the next one then
    // stands at the same `place`. Of three tags, deleting place 1 finds the former third at 1;
    // deleting place 2 finds nothing there and falls back to 1. When no chip is left, both lookups
    // give undefined and the input in the parent element is taken.
    this.focusNext(() => {
      const others = this.host.querySelectorAll('.remove');
      return others[place] ?? others[place - 1] ?? this.host.parentElement?.querySelector('input');
    });
  }
}
