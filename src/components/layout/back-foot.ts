import { Component, computed, inject, input } from '@angular/core';
import { arrowBack } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { Navigation } from '../../providers/navigation';
import { Icon } from './icon';

/** A further way back at the foot of a page, within reach of the thumb. */
@Component({
  selector: 'back-foot',
  imports: [Icon],
  template: `
    <footer class="page-foot">
      <button type="button" class="button text" (click)="navigation.pop()">
        <app-icon class="way" [icon]="arrowBack" aria-hidden="true" />
        {{ name() }}
      </button>
    </footer>
  `,
})
export class BackFoot {
  /** Only the server has it, and a button needs its name before. */
  readonly label = input<string>();

  protected readonly navigation = inject(Navigation);
  private readonly names = controlNames();
  protected readonly name = computed(() => this.label() || this.names().back);
  protected readonly arrowBack = arrowBack;
}
