import { Component, computed, effect, inject, input, type Signal } from '@angular/core';
import { nextTry } from '../../device/network';
import { LanguagesProvider } from '../../providers/languages';
import { ownTexts } from '../../providers/own-texts';
import { ListLoader } from './list-loader';
import { LoaderIcon } from './loader-icon';

/** A list that may not have come, as `PagedList` is. */
export interface Listed {
  readonly items: Signal<readonly unknown[]>;
  readonly loading: Signal<boolean>;
  readonly isNone: Signal<boolean>;
  readonly isLost: Signal<boolean>;
  readonly failure: Signal<string | null>;
  first(): Promise<unknown>;
}

/**
 * Stands where a list begins and says what there is to say in place of its entries: that they are on their way, why they don't come,
 * or that there are none, for which a page may put words of its own inside. What got no answer it asks for again by itself.
 */
@Component({
  selector: 'list-state',
  imports: [ListLoader, LoaderIcon],
  template: `
    <div role="status">
      @if (list().failure() !== null) {
        <p class="second">{{ text() }}</p>
        <button type="button" class="button text" (click)="again(true)">{{ noInternet().retry }}</button>
        @if (list().loading()) {
          <loader-icon class="late" />
        }
      }
    </div>
    @if (list().failure() === null) {
      @if (loader() && list().loading() && !list().items().length) {
        <list-loader class="late" />
      } @else if (list().isNone()) {
        <ng-content>
          <p class="no-results">{{ texts().no_results }}</p>
        </ng-content>
      }
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    [role='status'] {
      position: relative;
      display: grid;
      justify-items: center;
      padding: 12px 16px;
      text-align: center;
      text-wrap: balance;
    }
    /* It has to be there before it speaks, and takes no room until then. */
    [role='status']:empty {
      position: absolute;
      padding: 0;
    }
    /* Where it moves nothing. */
    loader-icon {
      position: absolute;
      inset-block-end: 22px;
      inset-inline-end: 24px;
      font-size: 28px;
    }
  `,
})
export class ListState {
  readonly list = input.required<Listed>();
  /** For a page that does more than read the first page anew; it hears whether the member has asked for it. */
  readonly ask = input<(isTapped: boolean) => unknown>();

  /** False when the page shows by itself that the list is on its way. */
  readonly loader = input(true);

  protected readonly noInternet = inject(LanguagesProvider).noInternet;
  protected readonly texts = ownTexts();
  protected readonly text = computed(() => this.list().failure() || this.noInternet().reconnect);

  constructor() {
    effect(onCleanup => {
      if (this.list().loading() || !this.list().isLost()) return;
      let isOver = false;
      onCleanup(() => (isOver = true));
      void nextTry().then(() => isOver || this.again(false));
    });
  }

  protected again(isTapped: boolean): void {
    const ask = this.ask() ?? (() => this.list().first());
    // The list knows why it doesn't come.
    Promise.resolve(ask(isTapped)).catch(() => undefined);
  }
}
