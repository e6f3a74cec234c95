import { Component, computed, input, signal } from '@angular/core';
import { openAddress } from '../../providers/open-address';
import type { LinkPreview } from '../../records/media';
import { isdomainName } from '../../text/links.ts';

/** The page that a card's text links to: one tap target, whatever of it is known. */
@Component({
  selector: 'card-preview',
  template: `
    <button type="button" (click)="goToLink()">
      @if (preview().image?.url; as picture) {
        <img
          [src]="failed() ? 'assets/images/add_pic.svg' : picture"
          alt=""
          height="222"
          loading="lazy"
          decoding="async"
          (error)="failed.set(true)"
        />
      }
      <span class="caption">
        <strong class="two-lines" dir="auto">{{ preview().title }}</strong>
        <small class="second one-line">{{ site() }}</small>
      </span>
    </button>
  `,
  styleUrl: './captioned-picture.css',
})
export class CardPreview {
  readonly preview = input.required<LinkPreview>();

  protected readonly failed = signal(false);
  protected readonly site = computed(() => isdomainName(this.preview().source));

  protected goToLink(): void {
    void openAddress(this.preview().url, 'system');
  }
}
