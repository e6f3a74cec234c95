/*
 * Renders a small tab with the icon and the label of the kind that cardMethod finds for a card.
 * The kind is derived in one place and feeds the icon, the text and the host's classes, so these
 * can't disagree. Without a kind the host stays empty.
 */
import { Component, computed, inject, input } from '@angular/core';
import {
  compassOutline,
  helpCircleOutline,
  newspaperOutline,
  readerOutline,
  starOutline,
  statsChartOutline,
} from 'ionicons/icons';
import { type CardMethod, cardMethod, type Story } from '../../records/card';
import { Icon } from '../layout/icon';
import { CardPage } from './card-page';

const ICONS: Record<CardMethod, string> = {
  post: readerOutline,
  rate: starOutline,
  poll: statsChartOutline,
  ask: helpCircleOutline,
  discover: compassOutline,
  showcase: newspaperOutline,
};

/** The tab at a card's top edge that names its kind. */
@Component({
  selector: 'kind-badge',
  imports: [Icon],
  host: { class: 'caps', '[class]': 'colour()' },
  template: `
    @if (kind(); as kind) {
      <app-icon [icon]="icons[kind]" aria-hidden="true" />
      {{ label(kind) }}
    }
  `,
  styleUrl: './kind-badge.css',
})
export class KindBadge {
  readonly card = input.required<Story>();

  private readonly variant = inject(CardPage).variant;
  protected readonly icons = ICONS;
  protected readonly label = inject(CardPage).label;
  protected readonly kind = computed(() => cardMethod(this.card()));
  /**
   * A poll gives "coloured poll" where the variant colours kinds. Otherwise the string is empty
   * and the host keeps just its fixed class.
   */
  protected readonly colour = computed(() => {
    const kind = this.kind();
    return kind && this.variant.colouredKind ? `coloured ${kind}` : '';
  });
}
