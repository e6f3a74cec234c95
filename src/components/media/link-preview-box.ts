import { Component, computed, inject, input } from '@angular/core';
import { openAddress } from '../../providers/open-address';
import type { LinkPreview } from '../../records/media';
import { isdomainName } from '../../text/links';
import { TypedLink } from '../writing/typed-link';

const STYLES = `
  :host {
    display: block;
  }
  :host:empty {
    display: none;
  }
  button {
    display: flex;
    align-items: center;
    gap: 12px;
    width: 100%;
    min-height: 80px;
    border-radius: var(--radius-field);
    background: var(--link-background, var(--quiet));
    overflow: hidden;
  }
  img {
    flex: none;
    width: 80px;
    align-self: stretch;
    background: var(--line);
  }
  span {
    display: block;
    min-width: 0;
    padding: 8px 12px;
  }
  img + span {
    padding-inline-start: 0;
  }
  small {
    display: block;
  }
  strong {
    font: var(--type-text);
    font-weight: 600;
  }
  .description {
    display: -webkit-box;
    padding: 0;
    overflow: hidden;
    -webkit-box-orient: vertical;
    -webkit-line-clamp: 3;
    font: var(--type-second);
  }
  .address {
    text-decoration: underline;
  }
`;

/** The preview that was kept with a comment, reply or message. */
@Component({
  selector: 'link-preview-box',
  template: `
    <button type="button" (click)="open()">
      @if (preview().image?.url; as picture) {
        <img [src]="picture" alt="" loading="lazy" />
      }
      <span>
        <strong class="two-lines" dir="auto">{{ preview().title }}</strong>
        @if (detailed()) {
          <span class="description" dir="auto">{{ preview().description }}</span>
          <small class="second one-line address">{{ preview().url }}</small>
        } @else {
          <small class="second one-line">{{ site() }}</small>
        }
      </span>
    </button>
  `,
  styles: STYLES,
})
export class LinkPreviewBox {
  readonly preview = input.required<LinkPreview>();
  /** Shows the page's description and address too. */
  readonly detailed = input(false);
  protected readonly site = computed(() => isdomainName(this.preview().source));

  protected open(): void {
    void openAddress(this.preview().url, 'system');
  }
}

/** The preview of the link that is being typed into a box; nothing while there is none. */
@Component({
  selector: 'typed-link-box',
  template: `
    @if (preview(); as preview) {
      <button type="button" (click)="open()">
        @if (preview.image) {
          <img [src]="preview.image" alt="" />
        }
        <span>
          <strong class="two-lines" dir="auto">{{ preview.title }}</strong>
          <small class="second one-line">{{ preview.domain }}</small>
        </span>
      </button>
    }
  `,
  styles: STYLES,
})
export class TypedLinkBox {
  private readonly typedLink = inject(TypedLink);
  /** The name under which the box looks up its links. */
  readonly box = input.required<string>();
  protected readonly preview = computed(() => this.typedLink.preview(this.box()));

  protected open(): void {
    void openAddress(this.typedLink.address(this.box()), 'system');
  }
}
