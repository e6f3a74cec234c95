/*
 * Fetches the followers of one leader in one zone and builds a title that counts them. The load
 * starts once, when the inputs are bound, and the title follows the list's signals, so it is
 * worked out anew when the list or the language labels change. A tap on a row opens that member's
 * profile.
 */
import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { EmptyList } from '../../components/layout/empty-list';
import { ListState } from '../../components/layout/list-state';
import { PageHeader } from '../../components/layout/page-header';
import { EachMember, MatchSection } from '../../components/members/match-section';
import { MemberRow } from '../../components/members/member-row';
import { FOLLOWERS } from '../../components/members/row-variants';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation, type Needed } from '../../providers/navigation';
import { PagedList } from '../../providers/paged-list';
import type { Id } from '../../records/common';
import type { MemberSummary } from '../../records/members';

/** Who follows a leader within a zone. */
@Component({
  selector: 'page-viewfollowers-list',
  imports: [EachMember, EmptyList, IonContent, ListState, MatchSection, MemberRow, PageHeader],
  templateUrl: './viewfollowers-list.page.html',
  styleUrl: './viewfollowers-list.page.css',
})
export class ViewfollowersListPage implements OnInit {
  readonly zone_id: Needed<Id> = input.required();
  readonly leader_id: Needed<Id> = input.required();

  private readonly api = inject(ZoneApi);
  private readonly navigation = inject(Navigation);
  protected readonly labels = inject(LanguagesProvider).section('VIEWFOLLOWERS');
  private readonly ofZone = inject(LanguagesProvider).section('ZONETIMELINE');
  protected readonly variant = FOLLOWERS;
  /**
   * The zone goes first and the leader second.
   */
  protected readonly viewFollowersList = new PagedList(() => this.api.followers(this.zone_id(), this.leader_id()));
  protected readonly title = computed(() => {
    const { viewing, followers } = this.labels();
    const { isNone, items } = this.viewFollowersList;
    const count = items().length;
    // The singular comes from the labels of another section, ZONETIMELINE; the plural is from this
    // page's own.
    const word = count === 1 ? this.ofZone()['follower'] : followers;
    // A list known to be empty gives 0, while a count of 0 before that is known gives no number.
    // So one item reads as viewing, 1 and the singular, twelve as viewing, 12 and the plural. The
    // trim takes off blanks around the label.
    return `${viewing} ${isNone() ? 0 : count || ''} ${word.trim()}`;
  });

  ngOnInit(): void {
    // Until they come the title tells no number.
    this.viewFollowersList.first().catch(() => undefined);
  }

  protected userProfile({ id }: MemberSummary): void {
    void this.navigation.push('YourProfilePage', { id });
  }
}
