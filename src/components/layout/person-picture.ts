import { Component, inject, input } from '@angular/core';
import { GlobalStore } from '../../providers/global-store';
import type { ImageRef } from '../../records/common';
import { StandIn } from './stand-in';

/** A member's round picture. Without one, or when it fails to load, the placeholder takes exactly its place. */
@Component({
  selector: 'person-picture',
  imports: [StandIn],
  template: `
    <img
      [loading]="loading"
      [src]="picture()?.url || placeholder"
      [standIn]="placeholder"
      alt=""
      [width]="size()"
      [height]="size()"
      decoding="async"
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

  protected readonly placeholder = 'assets/images/person.svg';
  /** The first page comes before its pictures. Later they are asked for at once: the browser would keep an eye on hundreds. */
  protected readonly loading = inject(GlobalStore).started() ? 'eager' : 'lazy';
}
