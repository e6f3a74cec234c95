import { Component, computed, inject, input } from '@angular/core';
import { openAddress } from '../../providers/open-address';
import { cardMethod, type Story } from '../../records/card';
import { isdomainName } from '../../text/links';
import { StandIn } from '../layout/stand-in';
import { CardPage } from './card-page';

/** The page that a card's text links to: one tap target, whatever of it is known. Profiles show showcases this way too. */
@Component({
  selector: 'card-preview',
  imports: [StandIn],
  templateUrl: './card-preview.html',
  styleUrl: './captioned-picture.css',
})
export class CardPreview {
  readonly card = input.required<Story>();

  private readonly variant = inject(CardPage).variant;
  protected readonly noPicture = 'assets/images/add_pic.svg';
  protected readonly lines = this.variant.showcaseLines;
  protected readonly preview = computed(() => this.card().link_preview);
  protected readonly site = computed(() => isdomainName(this.preview()?.source));
  protected readonly isShowcase = computed(
    () => cardMethod(this.card()) === 'showcase' && this.variant.showcase === 'preview',
  );
  /** The showcased page may be another one than that of the preview. */
  protected readonly needsPicture = computed(
    () => this.isShowcase() && !(this.preview()?.image?.url && this.card().cover_image),
  );

  protected goToLink(address?: string | null): void {
    void openAddress(address, 'system');
  }
}
