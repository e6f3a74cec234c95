import { computed, inject, type Signal } from '@angular/core';
import { ProfileService } from '../../providers/profile';
import { SearchedList } from '../../providers/searched-list';
import type { MemberSummary, PeopleSearchResult } from '../../records/members';
import { sameMember } from '../../text/ids';

type ListName = Exclude<keyof PeopleSearchResult, 'user_count'>;

/** What a search for members found, list by list; all lists page together. The member who searches stands in none of them. */
export class PeopleSearch extends SearchedList<PeopleSearchResult> {
  private readonly me = inject(ProfileService).me;

  readonly users = this.found('users');
  readonly byName = this.found('name');
  readonly byCompany = this.found('company_name');
  readonly byDesignation = this.found('designation');
  readonly byLocation = this.found('location');
  /** As the server counts: of all pages, and the member too. */
  readonly total = computed(() => this.items()[0]?.user_count ?? 0);

  /** The server has answered, and there is nobody to show. */
  readonly isNobody = computed(() => (this.emptyPage() || this.items().length > 0) && !this.users().length);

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
