/*
 * Shows a drawing, a text and whatever the parent puts between the tags, centred below one
 * another. The drawing takes its colours from the page's CSS variables, and screen readers skip
 * it. It doesn't look at a list: the parent decides when it is there.
 */
import { Component, input } from '@angular/core';

/** What a list says while it has no entries; the page may put its one button inside. */
@Component({
  selector: 'empty-list',
  template: `
    <svg width="132" height="104" viewBox="0 0 132 104" aria-hidden="true">
      <g fill="var(--tab)">
        <rect x="22" y="6" width="34" height="26" rx="8" />
        <rect x="14" y="18" width="104" height="70" rx="14" />
      </g>
      <g fill="var(--card)">
        <rect x="72" y="22" width="38" height="26" rx="8" />
        <rect x="4" y="34" width="124" height="66" rx="14" />
      </g>
      <g fill="var(--line)">
        <rect x="20" y="52" width="20" height="20" rx="10" />
        <rect x="50" y="53" width="58" height="7" rx="3.5" />
        <rect x="50" y="66" width="36" height="7" rx="3.5" />
      </g>
    </svg>
    <p>{{ text() }}</p>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: 16px;
      padding: 120px 32px 32px;
      text-align: center;
    }
    p {
      font: var(--type-title);
      font-weight: 400;
      white-space: pre-line;
    }
  `,
})
export class EmptyList {
  /**
   * Line breaks in it are kept by `pre-line`, while runs of blanks shrink to one.
   */
  readonly text = input('');
}
