import { computed, inject, type Signal } from '@angular/core';
import { ProfileService } from '../../providers/profile';
import { SearchedList } from '../../providers/searched-list';
import type { MemberSummary, PeopleSearchResult } from '../../records/members';
import { sameMember } from '../../text/ids';
import type { Pages } from '../layout/list-end';

type ListName = Exclude<keyof PeopleSearchResult, 'user_count'>;

/** What a search for members found, list by list; all lists page together. The member who searches stands in none of them. */
export class PeopleSearch extends SearchedList<PeopleSearchResult> {
  private readonly me = inject(ProfileService).me;

  readonly users = this.found('users');
  readonly byName = this.found('name');
  readonly byCompany = this.found('company_name');
  readonly byDesignation = this.found('designation');
  readonly byLocation = this.found('location');
  /** As the server counts: of all pages. */
  readonly total = computed(() => this.items()[0]?.user_count ?? 0);
  /** The member alone is nobody to show. */
  override readonly isNone = computed(
    () => !this.loading() && (this.emptyPage() || this.items().length > 0) && !this.users().length,
  );

  private readonly isComplete = computed(() => {
    const listed = this.items().reduce((count, { users }) => count + users.length, 0);
    return listed > 0 && listed === this.total();
  });
  private readonly hasMatches = computed(() =>
    [this.byName, this.byCompany, this.byDesignation, this.byLocation].some(list => list().length),
  );
  /**
   * For the end of the page. Where lists of matches stand there, the general one grows above them: each return to the end brings
   * one page, or all would come at once.
   */
  readonly pages: Pages = {
    loading: this.loading,
    loadingMore: this.loadingMore,
    emptyPage: computed(() => this.emptyPage() || this.hasMatches() || this.isComplete()),
    next: async () => {
      if (!this.isComplete()) await this.next();
    },
  };

  constructor(load: (text: string, page: number) => Promise<PeopleSearchResult>) {
    super(async (text, page) => {
      const found = await load(text, page);
      return found.users.length ? [found] : [];
    });
  }

  private found(list: ListName): Signal<readonly MemberSummary[]> {
    return computed(() =>
      this.items()
        .flatMap(page => page[list])
        .filter(({ id }) => !sameMember(id, this.me()?.id)),
    );
  }
}
