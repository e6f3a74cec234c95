/*
 * Cuts the text into parts, which the template draws by their kind: bare text, a button that
 * pushes a profile page, or an anchor whose tap is handled here.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Navigation } from '../../providers/navigation';
import { openAddress } from '../../providers/open-address';
import { segments } from '../../text/mentions.ts';

/** A member's text: mentions and links can be tapped, everything else is plain text whatever it holds. */
@Component({
  selector: 'card-text',
  host: { dir: 'auto' },
  template: `
    @for (part of parts(); track $index) {
      @switch (part.kind) {
        @case ('text') {
          {{ part.text }}
        }
        @case ('mention') {
          <button type="button" (click)="navigation.push('YourProfilePage', { id: part.id })">
            &#64;{{ part.name }}
          </button>
        }
        @case ('link') {
          <a [href]="part.href" (click)="open($event, part.href)">{{ part.text }}</a>
        }
      }
    }
  `,
})
export class CardText {
  readonly text = input('');

  protected readonly navigation = inject(Navigation);
  /**
   * Computed, so the text is cut again only after it has changed, not at each drawing.
   */
  protected readonly parts = computed(() => segments(this.text()));

  protected open(event: Event, address: string): void {
    // Without this the browser would follow the `href` by itself, besides what `openAddress` does.
    event.preventDefault();
    void openAddress(address);
  }
}
