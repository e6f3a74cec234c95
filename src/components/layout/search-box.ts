import { Component, DestroyRef, effect, type ElementRef, inject, input, model, output, viewChild } from '@angular/core';
import { searchOutline } from 'ionicons/icons';
import { Icon } from './icon';

/** The round field in which a list is searched, also while typing (debounced). A card or popover gives it the ground of fields. */
@Component({
  selector: 'search-box',
  imports: [Icon],
  template: `
    <app-icon [icon]="searchOutline" aria-hidden="true" />
    <input
      #field
      type="search"
      enterkeyhint="search"
      autocapitalize="off"
      autocomplete="off"
      dir="auto"
      [attr.aria-label]="label()?.trim()"
      [placeholder]="label()?.trim() ?? ''"
      (input)="type(field.value)"
      (keydown.enter)="enter(); field.blur()"
    />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      min-height: 48px;
      margin: 0 8px 12px;
      padding-inline-start: 16px;
      border-radius: 24px;
      background: var(--card);
    }
    :host:focus-within {
      outline: 2px solid var(--accent);
      outline-offset: -2px;
    }
    app-icon {
      flex: none;
      color: var(--ink-2);
      font-size: 20px;
    }
    input {
      flex: 1;
      min-width: 0;
      min-height: 48px;
      /* Its text may run the other way than the page's lines. */
      padding: 0 4px;
      padding-inline-start: 12px;
      border: 0;
      outline: 0;
      background: none;
      color: inherit;
      font: var(--type-body);
      text-overflow: ellipsis;
    }
    /* The browser's own cross, as large as a finger. */
    input::-webkit-search-cancel-button {
      appearance: none;
      width: 44px;
      height: 44px;
      background: var(--ink-2);
      mask: url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 20 20'%3E%3Cpath d='M10 1a9 9 0 1 0 0 18 9 9 0 0 0 0-18Zm3.4 11.1-1.3 1.3-2.1-2.1-2.1 2.1-1.3-1.3L8.7 10 6.6 7.9l1.3-1.3L10 8.7l2.1-2.1 1.3 1.3L11.3 10Z'/%3E%3C/svg%3E")
        center / 20px no-repeat;
      cursor: pointer;
    }
  `,
})
export class SearchBox {
  readonly text = model('');
  /** Stands in the empty field and names it. */
  readonly label = input.required<string | undefined>();
  /** How long the member must rest before the text is searched, in milliseconds. */
  readonly after = input(0);
  /** The text to search for; the search key doesn't wait. */
  readonly searched = output<string>();
  readonly entered = output<string>();

  protected readonly searchOutline = searchOutline;
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  private waiting: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    // Not bound in the template, which wouldn't see that the page emptied the field while it was being typed in.
    effect(() => {
      const field = this.field().nativeElement;
      if (field.value !== this.text()) field.value = this.text();
    });
    inject(DestroyRef).onDestroy(() => clearTimeout(this.waiting));
  }

  focus(): void {
    this.field().nativeElement.focus();
  }

  protected type(text: string): void {
    this.text.set(text);
    clearTimeout(this.waiting);
    if (this.after()) this.waiting = setTimeout(() => this.search(text), this.after());
    else this.search(text);
  }

  protected enter(): void {
    if (this.waiting) this.search(this.text());
    this.entered.emit(this.text());
  }

  private search(text: string): void {
    clearTimeout(this.waiting);
    this.waiting = undefined;
    // The page may have emptied the field meanwhile.
    if (text === this.text()) this.searched.emit(text);
  }
}
