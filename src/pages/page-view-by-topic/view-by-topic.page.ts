import { Component, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ChatButton } from '../../components/chat/chat-button';
import { BackFoot } from '../../components/layout/back-foot';
import { EmptyList } from '../../components/layout/empty-list';
import { PageHeader } from '../../components/layout/page-header';
import { MemberRow } from '../../components/members/member-row';
import { INFLUENCERS } from '../../components/members/row-variants';
import { messageOf } from '../../providers/api/api';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation, type Needed } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import type { MemberSummary } from '../../records/members';
import { sameMember } from '../../text/ids';
import type { PageHooks } from '../page-hooks';

/** Who writes most about a #tag, to be read or asked. */
@Component({
  selector: 'page-view-by-topic',
  imports: [BackFoot, ChatButton, EmptyList, IonContent, MemberRow, PageHeader],
  templateUrl: './view-by-topic.page.html',
  styleUrl: './view-by-topic.page.css',
})
export class ViewByTopicPage implements PageHooks {
  /** The name of the tag. */
  readonly topic: Needed<string> = input.required();

  private readonly api = inject(HashtagApi);
  private readonly languages = inject(LanguagesProvider);
  private readonly me = inject(ProfileService).me;
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  protected readonly labels = this.languages.section('VIEWBYTOPIC');
  protected readonly variant = INFLUENCERS;
  protected readonly users = signal<readonly MemberSummary[]>([]);
  /** Stands in place of the members. */
  protected readonly nobody = signal('');

  ionViewDidEnter(): void {
    void this.getInfluencers();
  }

  private async getInfluencers(): Promise<void> {
    try {
      const found = await this.overlays.unlessQuick(this.labels()['loading'], this.api.influencers(this.topic()));
      this.users.set(found.filter(({ id }) => !sameMember(id, this.me()?.id)));
      this.nobody.set(found.length ? '' : this.labels()['no_results']);
    } catch (error) {
      this.nobody.set(messageOf(error) || this.languages.noInternet().reconnect);
    }
  }

  protected userProfilePage({ id }: MemberSummary): void {
    void this.navigation.push('YourProfilePage', { id });
  }
}
