/*
 * Draws a row of tabs, one for each kind of card, and marks the one whose kind equals the input.
 * It keeps no choice of its own: a tap only emits the tapped kind, and the mark moves once the
 * parent hands that kind back in. A tap on the tab already marked emits as well, so the parent
 * must bear hearing the same kind twice.
 */
import { Component, input, output } from '@angular/core';
import {
  helpCircle,
  helpCircleOutline,
  reader,
  readerOutline,
  star,
  starOutline,
  statsChart,
  statsChartOutline,
} from 'ionicons/icons';
import type { SharedLabels } from '../../text/labels';
import { Icon } from '../layout/icon';
import type { ComposedKind } from './card-draft';
import type { ComposerVariant } from './composer-variants';

/** What kind of card is being written. */
@Component({
  selector: 'kind-tabs',
  imports: [Icon],
  template: `
    @for (tab of tabs; track tab.kind) {
      <button type="button" [attr.aria-pressed]="tab.kind === kind()" (click)="changed.emit(tab.kind)">
        <app-icon [icon]="tab.kind === kind() ? tab.chosen : tab.icon" aria-hidden="true" />
        {{ labels()[tab.kind] }}
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      padding: 4px;
      border-radius: var(--radius-field);
      background: var(--quiet);
    }
    button {
      display: flex;
      flex: 1 1 3.75rem;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: 4px;
      min-width: 0;
      min-height: 56px;
      padding: 4px 0;
      border-radius: 9px;
      color: var(--ink-2);
      font: var(--type-caps);
      letter-spacing: var(--caps-spacing);
      overflow-wrap: anywhere;
      text-align: center;
      transition:
        background-color var(--ease),
        color var(--ease);
    }
    [aria-pressed='true'] {
      background: var(--card);
      box-shadow: 0 1px 2px rgba(12, 32, 38, 0.1);
      color: var(--accent);
    }
    /* Seen only where the system's colours take the place of all others. */
    [aria-pressed='true']:not(:focus-visible) {
      outline: 2px solid transparent;
    }
  `,
})
export class KindTabs {
  readonly kind = input.required<ComposedKind>();
  /**
   * Looked up by the kind itself, so a new kind in the tabs needs a label under the same key.
   */
  readonly labels = input.required<SharedLabels<ComposerVariant['labels']>>();
  readonly changed = output<ComposedKind>();

  /**
   * The kind tracks the button, finds its label and is what a tap emits, so it must be unique
   * here. With 'poll' as input, statsChart is drawn for that tab and the outlined icons for the
   * other three.
   */
  protected readonly tabs: readonly { kind: ComposedKind; icon: string; chosen: string }[] = [
    { kind: 'post', icon: readerOutline, chosen: reader },
    { kind: 'rate', icon: starOutline, chosen: star },
    { kind: 'poll', icon: statsChartOutline, chosen: statsChart },
    { kind: 'ask', icon: helpCircleOutline, chosen: helpCircle },
  ];
}
