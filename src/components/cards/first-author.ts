/*
 * Draws a button that credits the author it is handed and opens that member's profile page on a
 * tap. The caption comes from the page's labels, the name and the id from the input.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Navigation } from '../../providers/navigation';
import { CardPage } from './card-page';

/** Who wrote the first card of a shared one. */
@Component({
  selector: 'first-author',
  template: `
    <button type="button" (click)="profileUser()">
      <span class="two-lines"
        >{{ credit() }}&nbsp;<bdi>&#64;{{ author().name }}</bdi></span
      >
    </button>
  `,
  styles: `
    button {
      min-height: 32px;
      font-style: italic;
      font-weight: 600;
      overflow-wrap: anywhere;
    }
  `,
})
export class FirstAuthor {
  readonly author = input.required<{ id: string; name: string }>();

  private readonly navigation = inject(Navigation);
  private readonly label = inject(CardPage).label;
  /**
   * The label may bring its own colon: "Posted by:" stays as it is, while "Posted by" becomes
   * "Posted by :".
   */
  protected readonly credit = computed(() => {
    const label = this.label('originally_posted');
    return label.endsWith(':') ? label : `${label} :`;
  });

  protected profileUser(): void {
    void this.navigation.push('ProfileUserPage', { id: this.author().id });
  }
}
