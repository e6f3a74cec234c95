import { afterNextRender, afterRenderEffect, Component, DestroyRef, ElementRef, inject, input } from '@angular/core';
import type { Signal } from '@angular/core';
import { ListLoader } from './list-loader';

/** A list that comes page by page, as `PagedList` does. */
export interface Pages {
  readonly loading: Signal<boolean>;
  readonly loadingMore: Signal<boolean>;
  /** The page asked last held nothing. */
  readonly emptyPage: Signal<boolean>;
  next(): Promise<unknown>;
}

/**
 * Stands behind the last entry of a list and asks for the next page once the member comes near, and at once while the entries
 * don't fill the screen. After an empty or failed page only the member's scrolling asks again.
 */
@Component({
  selector: 'list-end',
  imports: [ListLoader],
  template: `
    @if (list().loadingMore()) {
      <list-loader />
    }
  `,
  styles: `
    :host {
      display: block;
      min-height: 1px;
    }
  `,
})
export class ListEnd {
  readonly list = input.required<Pages>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private scroller: HTMLElement | null = null;
  private watch: IntersectionObserver | undefined;
  private failed = false;

  constructor() {
    const destroyed = inject(DestroyRef);
    afterNextRender(async () => {
      this.scroller = (await this.host.closest('ion-content')?.getScrollElement()) ?? null;
      if (destroyed.destroyed) return;
      const options = { root: this.scroller, rootMargin: '50% 0px' };
      // Several changes may be told at once; the last one holds.
      this.watch = new IntersectionObserver(changes => changes.at(-1)?.isIntersecting && void this.next(), options);
      this.look();
      destroyed.onDestroy(() => this.watch?.disconnect());
    });
    afterRenderEffect(() => {
      const { loading, loadingMore, emptyPage } = this.list();
      // Each is read, whatever the others say: an effect follows only what it has read.
      const stops = [loading(), loadingMore(), emptyPage()];
      if (loading()) this.failed = false;
      if (!this.failed && !stops.includes(true)) this.look();
    });
  }

  private async next(): Promise<void> {
    const { loading, loadingMore } = this.list();
    if (loading() || loadingMore()) return;
    try {
      await this.list().next();
    } catch {
      // Whoever keeps the list tells what there is to tell.
      this.failed = true;
      this.scroller?.addEventListener('scroll', () => this.look(), { once: true });
    }
  }

  /** The browser tells changes only; asked anew, it tells how it stands. */
  private look(): void {
    this.watch?.unobserve(this.host);
    this.watch?.observe(this.host);
  }
}
