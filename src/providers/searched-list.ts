import { signal } from '@angular/core';
import { PagedList } from './paged-list';

/** A paged list that the member can search. Its further pages belong to the text that its first one was found by. */
export class SearchedList<T> extends PagedList<T> {
  private readonly listed = signal('');

  /** What the list was found by; another text may have been typed since. */
  readonly foundBy = this.listed.asReadonly();
  /** What stands in the search field. */
  readonly search = signal('');

  constructor(load: (text: string, page: number) => Promise<T[]>) {
    super(page => load(page === 1 ? this.search() : this.listed(), page));
  }

  override async first(): Promise<boolean> {
    const text = this.search();
    const isListed = await super.first();
    if (isListed) this.listed.set(text);
    return isListed;
  }

  protected override isOther(): boolean {
    return this.search() !== this.listed();
  }
}
