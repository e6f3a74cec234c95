/*
 * Centres a loader-icon in a status region. The icon is hidden from screen readers, so the host's
 * label, read from controlNames(), is what tells them that something is loading.
 */
import { Component } from '@angular/core';
import { controlNames } from '../../providers/control-names';
import { LoaderIcon } from './loader-icon';

/** Stands where the entries of a list will appear. */
@Component({
  selector: 'list-loader',
  imports: [LoaderIcon],
  host: { role: 'status', '[attr.aria-label]': 'names().loading' },
  template: `<loader-icon />`,
  styles: `
    :host {
      display: flex;
      justify-content: center;
      padding: 32px 0;
    }
    loader-icon {
      font-size: 60px;
    }
  `,
})
export class ListLoader {
  protected readonly names = controlNames();
}
