import { Component, computed, inject, input } from '@angular/core';
import { openAddress } from '../../providers/open-address';
import { firstLink } from '../../text/links';
import { StandIn } from '../layout/stand-in';
import { TypedLink } from './typed-link';

/** The preview of the first link in a text that is being typed; nothing while there is none. */
@Component({
  selector: 'typed-link-box',
  imports: [StandIn],
  template: `
    @if (preview(); as preview) {
      <button type="button" class="link" (click)="open()">
        @if (preview.image || noPicture(); as picture) {
          <img [src]="picture" [standIn]="noPicture() || 'assets/images/add_pic.svg'" alt="" />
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
  styleUrl: '../media/link-box.css',
})
export class TypedLinkBox {
  private readonly typedLink = inject(TypedLink);
  readonly text = input.required<string>();
  /** Shows what the page says about itself in place of its site. */
  readonly detailed = input(false);
  /** Stands for a picture that is missing or fails. */
  readonly noPicture = input('');
  protected readonly preview = computed(() => this.typedLink.preview(this.text()));

  protected open(): void {
    // The preview's own address may be another.
    void openAddress(firstLink(this.text()), 'system');
  }
}
