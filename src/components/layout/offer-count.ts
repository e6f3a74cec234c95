import { Component, input } from '@angular/core';
import { controlNames } from '../../providers/control-names';

/**
 * Tells screen readers how many names or #tags are offered while somebody types. It stands there before they come, or else it goes
 * unheard.
 */
@Component({
  selector: 'offer-count',
  template: `{{ count() ? names().suggestions + ', ' + count() : '' }}`,
  host: { role: 'status', class: 'heard' },
})
export class OfferCount {
  readonly count = input.required<number>();
  protected readonly names = controlNames();
}
