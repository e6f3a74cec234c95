import { Component, computed, input, signal } from '@angular/core';
import type { ImageRef } from '../../records/common';

/** A member's round picture. Without one, or when it fails to load, the placeholder takes exactly its place. */
@Component({
  selector: 'person-picture',
  template: `
    <img
      [src]="address()"
      [alt]="alt()"
      [width]="size()"
      [height]="size()"
      loading="lazy"
      decoding="async"
      (error)="failed.set(picture()?.url)"
    />
  `,
  styles: `
    :host {
      display: block;
      flex: none;
    }
    img {
      display: block;
      border-radius: 50%;
      background: var(--line);
    }
  `,
})
export class PersonPicture {
  readonly picture = input<ImageRef>();
  readonly size = input(40);
  /** Empty where the name stands beside the picture. */
  readonly alt = input('');

  // Without a line the placeholder fails too: then it stays, or the two would take turns for ever.
  protected readonly failed = signal<string | undefined>(undefined);
  protected readonly address = computed(() => {
    const url = this.picture()?.url;
    return url && url !== this.failed() ? url : 'assets/images/person.svg';
  });
}
