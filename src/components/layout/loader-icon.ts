import { Component } from '@angular/core';

/** Three squares that hop while something is on its way; as large as its letters. */
@Component({
  selector: 'loader-icon',
  host: { 'aria-hidden': 'true' },
  template: `
    <svg viewBox="0 0 60 60">
      <rect x="6" y="27" width="13" height="13" rx="3.5" opacity=".35" />
      <rect x="23.5" y="27" width="13" height="13" rx="3.5" />
      <rect x="41" y="27" width="13" height="13" rx="3.5" opacity=".65" />
    </svg>
  `,
  styles: `
    svg {
      display: block;
      width: 1em;
      height: 1em;
      fill: var(--accent);
    }
    rect {
      animation: hop 1.05s ease-in-out infinite;
    }
    rect:nth-of-type(2) {
      animation-delay: 0.15s;
    }
    rect:nth-of-type(3) {
      animation-delay: 0.3s;
    }
    @keyframes hop {
      0%,
      60%,
      to {
        transform: none;
      }
      30% {
        transform: translateY(-10px);
      }
    }
    @media (prefers-reduced-motion: reduce) {
      rect {
        animation: none;
      }
    }
  `,
})
export class LoaderIcon {}
