import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { openAddress } from '../../providers/open-address';
import type { LinkPreview } from '../../records/media';
import { firstLink, isdomainName } from '../../text/links';
import { StandIn } from '../layout/stand-in';
import { TypedLink } from '../writing/typed-link';

const ADD_PICTURE = 'assets/images/add_pic.svg';

const STYLES = `
  :host {
    display: block;
  }
  :host:empty {
    display: none;
  }
  .link {
    display: flex;
    align-items: center;
    gap: 12px;
    width: 100%;
    min-height: var(--link-height, 80px);
    border-radius: var(--radius-field);
    background: var(--link-background, var(--quiet));
    overflow: hidden;
  }
  img {
    flex: none;
    width: var(--link-height, 80px);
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
    -webkit-line-clamp: var(--link-lines, 3);
    font: var(--type-second);
  }
  .address {
    text-decoration: underline;
  }
`;

/** The preview that was kept with a comment, reply or message. */
@Component({
  selector: 'link-preview-box',
  imports: [NgTemplateOutlet, StandIn],
  template: `
    @if (taps()) {
      <button type="button" class="link" (click)="open()">
        <ng-container [ngTemplateOutlet]="content" />
      </button>
    } @else {
      <div class="link"><ng-container [ngTemplateOutlet]="content" /></div>
    }
    <ng-template #content>
      @if (preview().image?.url || noPicture(); as picture) {
        <img [src]="picture" [standIn]="failedPicture()" alt="" loading="lazy" />
      }
      <span>
        <strong class="two-lines" dir="auto">{{ preview().title }}</strong>
        @if (detailed()) {
          <span class="description" dir="auto">{{ preview().description }}</span>
          @if (taps()) {
            <small class="second one-line address">{{ preview().url }}</small>
          }
        } @else {
          <small class="second one-line">{{ site() }}</small>
        }
      </span>
    </ng-template>
  `,
  styles: STYLES,
})
export class LinkPreviewBox {
  readonly preview = input.required<LinkPreview>();
  /** Shows the page's description too, and the address that a tap opens. */
  readonly detailed = input(false);
  /** False inside something that is tapped as a whole. */
  readonly taps = input(true);
  /** Stands for a picture that is missing. */
  readonly noPicture = input(ADD_PICTURE);
  /** Stands for one that fails to load. */
  readonly failedPicture = input(ADD_PICTURE);
  protected readonly site = computed(() => isdomainName(this.preview().source));

  protected open(): void {
    void openAddress(this.preview().url, 'system');
  }
}

/** The preview of the first link in a text that is being typed; nothing while there is none. */
@Component({
  selector: 'typed-link-box',
  imports: [StandIn],
  template: `
    @if (preview(); as preview) {
      <button type="button" class="link" (click)="open()">
        @if (preview.image || noPicture(); as picture) {
          <img [src]="picture" [standIn]="noPicture() || addPicture" alt="" />
        }
        <span>
          <strong class="three-lines" dir="auto">{{ preview.title }}</strong>
          @if (detailed()) {
            <span class="description" dir="auto">{{ preview.description }}</span>
          } @else {
            <small class="second one-line">{{ preview.domain }}</small>
          }
        </span>
      </button>
    }
  `,
  styles: STYLES,
})
export class TypedLinkBox {
  private readonly typedLink = inject(TypedLink);
  readonly text = input.required<string>();
  /** Shows what the page says about itself in place of its site. */
  readonly detailed = input(false);
  /** Stands for a picture that is missing or fails. */
  readonly noPicture = input('');
  protected readonly addPicture = ADD_PICTURE;
  protected readonly preview = computed(() => this.typedLink.preview(this.text()));

  protected open(): void {
    // The preview's own address may be another.
    void openAddress(firstLink(this.text()), 'system');
  }
}
