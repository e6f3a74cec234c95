/*
 * Lists the members of the community and opens the profile of the one who is tapped.
 * `PeopleSearch` fetches pages through the directory call and keeps the results, which `sections`
 * pairs with headings and row variants. Entering the tab searches again only if something relevant
 * has changed: `changes` yields a new array then, and `searchedAt` remembers the array of the last
 * search.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ChatButton } from '../../components/chat/chat-button';
import { HashtagActions } from '../../components/hashtags/hashtag-actions';
import { ListEnd } from '../../components/layout/list-end';
import { ListState } from '../../components/layout/list-state';
import { LoaderIcon } from '../../components/layout/loader-icon';
import { SearchBox } from '../../components/layout/search-box';
import { TabHeader } from '../../components/layout/tab-header';
import { EachMember, MatchSection } from '../../components/members/match-section';
import { MemberRow } from '../../components/members/member-row';
import { PeopleSearch } from '../../components/members/people-search';
import { FOUND, FOUND_BY_COMPANY } from '../../components/members/row-variants';
import { TabButtons } from '../../components/members/tab-buttons';
import { MemberApi } from '../../providers/api/member-api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { spoken } from '../../providers/own-texts';
import { RoleLabels } from '../../providers/role-labels';
import type { MemberSummary } from '../../records/members';
import type { PageHooks } from '../page-hooks';

/** How long the member must rest while typing. */
const REST_MS = 1000;

/** The tab in which members find each other. */
@Component({
  selector: 'page-people',
  imports: [
    ChatButton,
    EachMember,
    IonContent,
    ListEnd,
    ListState,
    LoaderIcon,
    MatchSection,
    MemberRow,
    SearchBox,
    TabButtons,
    TabHeader,
  ],
  templateUrl: './people.page.html',
  styleUrl: './people.page.css',
})
export class PeoplePage implements PageHooks {
  private readonly api = inject(MemberApi);
  private readonly hashtags = inject(HashtagActions);
  private readonly navigation = inject(Navigation);
  private readonly store = inject(GlobalStore);
  protected readonly labels = inject(LanguagesProvider).section('PEOPLES');
  protected readonly headings = inject(LanguagesProvider).section('INVITEMEMBERS');
  /**
   * A template sees only members of its class, so the constant is passed on through a field.
   */
  protected readonly rest = REST_MS;

  /**
   * Must stand above `sections`, whose initialiser reads its lists: class fields are set in the
   * order they are written.
   */
  protected readonly people = new PeopleSearch((text, page) => this.api.directory(text, page));
  /** First everybody, then who was found in which respect. */
  protected readonly sections = [
    { by: '', members: this.people.users, variant: FOUND },
    { by: 'matches_by_name', members: this.people.byName, variant: FOUND },
    { by: 'matches_by_company', members: this.people.byCompany, variant: FOUND_BY_COMPANY },
    { by: 'matches_by_designation', members: this.people.byDesignation, variant: FOUND },
    { by: 'matches_by_location', members: this.people.byLocation, variant: FOUND },
  ] as const;
  protected readonly alone = spoken({
    english: 'Nobody else is here yet. Invite the people you miss.',
    hindi: 'यहाँ अभी और कोई नहीं है। अपने लोगों को बुलाएँ।',
  });

  /** Another object after each change that may have brought the member other people. */
  private readonly changes = computed(() => [
    this.store.identity(),
    this.store.tagChanges(),
    this.store.isZoneEdited(),
  ]);
  /**
   * Undefined before the first search and after a failed one. It then differs from every array, so
   * the next visit searches.
   */
  private searchedAt: object | undefined;

  constructor() {
    // They say what the members of a role show of themselves.
    void inject(RoleLabels).load();
  }

  /**
   * Checks twice. The second check does nothing if the tag's answer changed none of the watched
   * signals, since the array is still the same one. With no answer to wait for, only the first
   * check runs.
   */
  ionViewDidEnter(): void {
    this.searchAfterChanges();
    // A tag that was tapped on another page may still be on its way.
    void this.hashtags.answered()?.then(() => this.searchAfterChanges());
  }

  /**
   * Compares identity, not contents: the computed value keeps returning the same array until one
   * of its three signals changes.
   */
  private searchAfterChanges(): void {
    if (this.searchedAt !== this.changes()) void this.searchForPeople();
  }

  /**
   * An arrow function in a field keeps its `this` when it is handed on as a value.
   */
  protected readonly searchForPeople = async (): Promise<void> => {
    // Noted before the wait, not after it. A change that arrives while the search is running makes
    // another array, so the next visit still sees a difference; noted afterwards, that change
    // would pass for already searched.
    this.searchedAt = this.changes();
    try {
      await this.people.first();
    } catch {
      // Whoever was found before stays; the next visit asks again.
      this.searchedAt = undefined;
    }
  };

  /**
   * Only the id travels along, not the summary from the list.
   */
  protected userProfilePage({ id }: MemberSummary): void {
    void this.navigation.push('YourProfilePage', { id });
  }
}
