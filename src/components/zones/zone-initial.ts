import { Component, computed, input } from '@angular/core';

/** Some scripts write several signs as one letter. */
const letters = new Intl.Segmenter();

/** How the name of a zone begins, in the place of the picture that it doesn't have. */
@Component({
  selector: 'zone-initial',
  template: `{{ letter() }}`,
  host: { 'aria-hidden': 'true' },
  styles: `
    :host {
      display: grid;
      place-items: center;
      background: var(--accent-soft);
      color: var(--accent);
      font: 600 28px / 1 var(--font);
      text-transform: uppercase;
    }
  `,
})
export class ZoneInitial {
  readonly name = input.required<string>();

  protected readonly letter = computed(() => {
    const first = Math.max(0, this.name().search(/[\p{L}\p{N}]/u));
    return letters.segment(this.name()).containing(first)?.segment ?? '';
  });
}
