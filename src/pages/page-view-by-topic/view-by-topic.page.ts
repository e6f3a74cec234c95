/*
 * Loads the members returned for one tag, leaves out the signed-in member and opens a profile from
 * a row. Entering the page asks the paged list for its first page. The list calls its loader,
 * which reads the tag at that moment and filters the answer.
 */
import { Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ChatButton } from '../../components/chat/chat-button';
import { BackFoot } from '../../components/layout/back-foot';
import { EmptyList } from '../../components/layout/empty-list';
import { ListState } from '../../components/layout/list-state';
import { PageHeader } from '../../components/layout/page-header';
import { MemberRow } from '../../components/members/member-row';
import { INFLUENCERS } from '../../components/members/row-variants';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation, type Needed } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { PagedList } from '../../providers/paged-list';
import { ProfileService } from '../../providers/profile';
import type { MemberSummary } from '../../records/members';
import { sameMember } from '../../text/ids';
import type { PageHooks } from '../page-hooks';

/** Who writes most about a #tag, to be read or asked. */
@Component({
  selector: 'page-view-by-topic',
  imports: [BackFoot, ChatButton, EmptyList, IonContent, ListState, MemberRow, PageHeader],
  templateUrl: './view-by-topic.page.html',
  styleUrl: './view-by-topic.page.css',
})
export class ViewByTopicPage implements PageHooks {
  /** The name of the tag. */
  readonly topic: Needed<string> = input.required();

  private readonly api = inject(HashtagApi);
  private readonly me = inject(ProfileService).me;
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  protected readonly labels = inject(LanguagesProvider).section('VIEWBYTOPIC');
  protected readonly variant = INFLUENCERS;
  /**
   * The loader is a function, so the required topic is read when a load runs and not while the
   * class is being built, when reading it would throw.
   */
  protected readonly users = new PagedList(async () => {
    const found = await this.api.influencers(this.topic());
    // The own id is read after the answer has come. The order of the answer is kept.
    return found.filter(({ id }) => !sameMember(id, this.me()?.id));
  });

  ionViewDidEnter(): void {
    // Ionic calls this hook again when the member comes back from a pushed profile, so the first
    // page is asked for again then. The catch keeps a failed load from ending as an unhandled
    // rejection.
    this.overlays.unlessQuick(this.labels()['loading'], this.users.first()).catch(() => undefined);
  }

  protected userProfilePage({ id }: MemberSummary): void {
    void this.navigation.push('YourProfilePage', { id });
  }
}
