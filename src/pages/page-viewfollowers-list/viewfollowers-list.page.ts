import { Component, computed, inject, input, type OnInit, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { EmptyList } from '../../components/layout/empty-list';
import { PageHeader } from '../../components/layout/page-header';
import { MemberRow } from '../../components/members/member-row';
import { FOLLOWERS } from '../../components/members/row-variants';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation, type Needed } from '../../providers/navigation';
import { untilConnected } from '../../providers/until-connected';
import type { Id } from '../../records/common';
import type { MemberSummary } from '../../records/members';

/** Who follows a leader within a zone. */
@Component({
  selector: 'page-viewfollowers-list',
  imports: [EmptyList, IonContent, MemberRow, PageHeader],
  templateUrl: './viewfollowers-list.page.html',
  styleUrl: './viewfollowers-list.page.css',
})
export class ViewfollowersListPage implements OnInit {
  readonly zone_id: Needed<Id> = input.required();
  readonly leader_id: Needed<Id> = input.required();

  private readonly api = inject(ZoneApi);
  private readonly load = untilConnected();
  private readonly navigation = inject(Navigation);
  protected readonly labels = inject(LanguagesProvider).section('VIEWFOLLOWERS');
  protected readonly variant = FOLLOWERS;
  protected readonly viewFollowersList = signal<readonly MemberSummary[] | null>(null);
  protected readonly title = computed(() => {
    const { viewing, followers } = this.labels();
    return `${viewing} ${this.viewFollowersList()?.length ?? ''} ${followers.trim()}`;
  });

  ngOnInit(): void {
    // Until they come the title tells no number.
    void this.load(async () => this.viewFollowersList.set(await this.api.followers(this.zone_id(), this.leader_id())));
  }

  protected userProfile({ id }: MemberSummary): void {
    void this.navigation.push('YourProfilePage', { id });
  }
}
