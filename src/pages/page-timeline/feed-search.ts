/*
 * Takes a text to search for and hands it on; the search itself runs elsewhere. Enter and the
 * arrow button both submit the form, whose handler stops the browser from loading a page and sends
 * out the trimmed text. An empty text is sent too, and getSearchFeed in TimelinePage returns at
 * once on it.
 */
import { afterNextRender, Component, type ElementRef, input, output, viewChild } from '@angular/core';
import { arrowForward, closeOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { controlNames } from '../../providers/control-names';
import type { LabelsOf } from '../../text/labels';

/** The bar in which the member searches the feed. */
@Component({
  selector: 'feed-search',
  imports: [Icon],
  template: `
    <form role="search" action="" (submit)="$event.preventDefault(); submitted.emit(field.value.trim())">
      <button type="button" class="icon-button" [attr.aria-label]="labels()['close']" (click)="closed.emit()">
        <app-icon [icon]="closeOutline" aria-hidden="true" />
      </button>
      <input
        #field
        type="search"
        enterkeyhint="search"
        autocomplete="off"
        [attr.aria-label]="labels()['search_your_feed']"
        [placeholder]="labels()['search_your_feed']"
        (input)="typed.emit()"
      />
      <button type="submit" class="icon-button" [attr.aria-label]="names().search">
        <app-icon class="way" [icon]="arrowForward" aria-hidden="true" />
      </button>
    </form>
  `,
  styles: `
    form {
      display: flex;
      align-items: center;
      min-height: 48px;
      margin: 4px 8px 12px;
      border-radius: 24px;
      background: var(--card);

      &:focus-within {
        outline: 2px solid var(--accent);
        outline-offset: -2px;
      }
    }
    input {
      flex: 1;
      min-width: 0;
      border: 0;
      outline: 0;
      background: none;
      color: inherit;
      font: var(--type-body);

      &::-webkit-search-cancel-button {
        display: none;
      }
    }
  `,
})
export class FeedSearch {
  readonly labels = input.required<LabelsOf<'TIMELINE'>>();
  /**
   * Tells only that the text changed, also when it was emptied; the text itself goes out with
   * submitted.
   */
  readonly typed = output();
  readonly submitted = output<string>();
  /**
   * The bar does not hide itself: it stays until its parent removes it.
   */
  readonly closed = output();

  protected readonly names = controlNames();
  protected readonly arrowForward = arrowForward;
  protected readonly closeOutline = closeOutline;
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  constructor() {
    // The field does not exist yet in the constructor, and a required viewChild throws when read
    // too early. The callback runs once, so later renders do not pull the focus back.
    afterNextRender(() => this.field().nativeElement.focus());
  }
}
