import { computed, type Signal, signal } from '@angular/core';
import type { Id } from '../records/common';
import { isRefusal, messageOf } from './api/failure';

/**
 * A list that comes page by page (pagination). The latest first page wins, one further page is asked at a time, and a page counts only
 * once it has come, so a failed one is simply asked again.
 */
export class PagedList<T> {
  private readonly load: (page: number) => Promise<T[]>;
  private readonly list = signal<T[]>([]);
  private readonly first_ = signal(false);
  private readonly next_ = signal(false);
  private readonly empty = signal(false);
  private readonly error = signal<{ reason: unknown } | null>(null);
  private page = 0;
  private version = 0;

  constructor(load: (page: number) => Promise<T[]>) {
    this.load = load;
  }

  readonly items = this.list.asReadonly();
  /** The first page is on its way; the old entries stay until it has come. */
  readonly loading = this.first_.asReadonly();
  readonly loadingMore = this.next_.asReadonly();
  /** The page asked last held nothing. */
  readonly emptyPage = this.empty.asReadonly();
  /** The server has answered that there is nothing. */
  readonly isNone: Signal<boolean> = computed(() => !this.loading() && this.emptyPage() && !this.items().length);
  /** The first page got no answer, and is worth another try. */
  readonly isLost = computed(() => !!this.error() && !isRefusal(this.error()?.reason));
  /**
   * Why the list isn't there: what the server said when it refused the first page, "" when it said nothing. Null when there is
   * nothing to tell, also as long as an older answer to the same question shows.
   */
  readonly failure = computed(() => {
    const error = this.error();
    return !error || (this.items().length && !this.isOther()) ? null : messageOf(error.reason);
  });

  /** Something else is listed than what was asked for last. */
  protected isOther(): boolean {
    return false;
  }

  /**
   * False, also in place of a failure, when another list has been asked for or shown meanwhile. An answer that isn't wanted any
   * more when it comes changes nothing.
   */
  async first(isWanted = () => true): Promise<boolean> {
    const version = ++this.version;
    this.first_.set(true);
    this.next_.set(false);
    try {
      const items = await this.load(1);
      if (version !== this.version || !isWanted()) return false;
      this.page = 1;
      this.list.set(items);
      this.empty.set(items.length === 0);
      this.error.set(null);
      return true;
    } catch (reason) {
      if (version !== this.version) return false;
      this.error.set({ reason });
      throw reason;
    } finally {
      if (version === this.version) this.first_.set(false);
    }
  }

  async next(): Promise<void> {
    if (this.loading() || this.loadingMore()) return;
    const version = this.version;
    this.next_.set(true);
    try {
      const items = await this.load(this.page + 1);
      if (version !== this.version) return;
      this.page++;
      this.list.update(list => [...list, ...items]);
      this.empty.set(items.length === 0);
    } catch (error) {
      if (version === this.version) throw error;
    } finally {
      if (version === this.version) this.next_.set(false);
    }
  }

  /**
   * Reads again what is listed, and leaves the member where they are. Whatever was asked for meanwhile counts instead.
   * `pages` differs from those that have come when entries were taken out since.
   */
  async again(pages = this.page): Promise<void> {
    const { version, page } = this;
    const items = await Promise.all(Array.from({ length: pages }, (_, index) => this.load(index + 1)));
    if (version !== this.version || page !== this.page) return;
    this.page = pages;
    this.list.set(items.flat());
  }

  /** Changes what is listed by something that has yet to come. By then another list may have been asked for or shown, and stays. */
  async updateWith<News>(news: Promise<News>, change: (items: T[], news: News) => T[]): Promise<void> {
    const { version } = this;
    const come = await news;
    if (version === this.version) this.list.update(items => change(items, come));
  }

  /** Changes what is listed without asking the server. */
  update(change: (items: T[]) => T[]): void {
    this.list.update(change);
  }

  /** Remembers the list as it stands and returns how to put it back. */
  keep(): () => void {
    const items = this.list();
    const page = this.page;
    return () => this.show(items, page);
  }

  /** Puts a ready list in place; whatever is on its way is dropped. */
  show(items: T[], page = 1): void {
    this.version++;
    this.first_.set(false);
    this.next_.set(false);
    this.page = page;
    this.list.set(items);
    this.empty.set(false);
    this.error.set(null);
  }
}

/** Each entry once: where others come or go, the server's pages move, and the next one begins with some that are listed. */
export function withoutRepeats<T>(items: readonly T[], idOf: (item: T) => Id): T[] {
  return [...new Map(items.map(item => [idOf(item), item])).values()];
}
