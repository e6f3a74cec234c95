import { signal } from '@angular/core';
import { messageOf } from './api/api';
import { PagedList } from './paged-list';

/** A paged list that the member can search. Its further pages belong to the text that its first one was found by. */
export class SearchedList<T> extends PagedList<T> {
  private listed = '';
  private readonly failed = signal<string | null>(null);

  /** What the list was found by; another text may have been typed since. */
  get foundBy(): string {
    return this.listed;
  }

  /** What the server said when it refused the first page, "" when it said nothing; null when the list has come. */
  readonly failure = this.failed.asReadonly();
  /** What stands in the search field. */
  readonly search = signal('');

  constructor(load: (text: string, page: number) => Promise<T[]>) {
    super(page => load(page === 1 ? this.search() : this.listed, page));
  }

  override async first(): Promise<boolean> {
    const text = this.search();
    try {
      const isListed = await super.first();
      if (!isListed) return false;
      this.listed = text;
      this.failed.set(null);
      return true;
    } catch (error) {
      this.failed.set(messageOf(error));
      throw error;
    }
  }
}
