/*
 * Shows the notifications page by page, and starts over with an empty list whenever the identity
 * changes. A tap first marks an unread notification as read on the server and then opens what it
 * is about, so a failed marking also stops the opening. The rows on screen are derived from the
 * loaded items, which is why changes are made to the items alone.
 */
import { Component, computed, effect, inject, untracked } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { EmptyList } from '../../components/layout/empty-list';
import { ListEnd } from '../../components/layout/list-end';
import { ListState } from '../../components/layout/list-state';
import { PageHeader } from '../../components/layout/page-header';
import { PersonPicture } from '../../components/layout/person-picture';
import { Clock } from '../../providers/clock';
import { controlNames } from '../../providers/control-names';
import { EventLog } from '../../providers/event-log';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import { Navigation } from '../../providers/navigation';
import { NotificationApi } from '../../providers/api/notification-api';
import { Overlays } from '../../providers/overlays';
import { PagedList, withoutRepeats } from '../../providers/paged-list';
import { ProfileService } from '../../providers/profile';
import type { Notification } from '../../records/notifications';
import { notificationAge } from '../../text/ages';
import type { PageHooks } from '../page-hooks';

/** What others did that concerns the member. A tap leads to the zone or the card. */
@Component({
  selector: 'page-notificationList',
  imports: [EmptyList, IonContent, ListEnd, ListState, PageHeader, PersonPicture],
  templateUrl: './notification-list.page.html',
  styleUrl: './notification-list.page.css',
})
export class NotificationListPage implements PageHooks {
  private readonly api = inject(NotificationApi);
  private readonly eventLog = inject(EventLog);
  private readonly menu = inject(Menu);
  private readonly now = inject(Clock).now;
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);

  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('NOTIFICATIONLIST');
  protected readonly notifications = new PagedList(page => this.api.list(page));
  /**
   * A new notification pushes older ones onto the next page, where they are loaded a second time.
   * Comparing ids keeps such a repeat from showing twice.
   */
  protected readonly rows = computed(() => withoutRepeats(this.notifications.items(), ({ id }) => id));
  protected readonly age = (time: string) => notificationAge(time, this.now());

  constructor() {
    const { identity } = inject(GlobalStore);
    // Runs once at the start as well, so this is also where the first page gets loaded. Only the
    // identity is tracked; without untracked, any signal read while emptying or loading could set
    // off the whole reload again.
    effect(() => {
      identity();
      untracked(() => {
        // The mask may have been told other things than its member.
        this.notifications.show([], 0);
        this.load();
      });
    });
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
  }

  private load(): void {
    // What fails shows in the list, which asks again by itself.
    this.notifications.first().catch(() => undefined);
  }

  /** Opens what the notification is about. */
  protected async expand({ id, notification_type, data, unread }: Notification): Promise<void> {
    // Logged before anything can fail, so a tap counts even when the marking does not succeed.
    this.eventLog.log('notification_click', {
      content_type: 'card',
      user_id: this.profile.me()?.id,
      notification_type,
    });
    // Taken before the request and asked after it: if the answer is no by then, the tap opens
    // nothing.
    const isAwaited = this.navigation.awaited();
    try {
      // One that was already read skips the request. An unread zone_invite with story_id 7 is
      // marked first and then opens ZoneTimelinePage with id 7; other types open TabsPage with
      // that storyId.
      if (unread === 1) await this.overlays.unlessQuick('', this.markRead(id));
    } catch {
      // Still unread; the next tap tries again.
      return;
    }
    if (!(await isAwaited())) return;
    // Not awaited: they end only when the member comes back.
    if (notification_type === 'zone_invite') void this.navigation.push('ZoneTimelinePage', { id: data.story_id });
    else void this.navigation.push('TabsPage', { storyId: data.story_id });
  }

  private async markRead(id: string): Promise<void> {
    // The new state is the server's answer, not an assumed 0. If the request fails, the error
    // reaches expand and the list stays as it was.
    const unread = await this.api.markRead(id);
    // Replaces the matching item by a copy, so the rows are computed anew. Repeats with the same
    // id change along with it.
    this.notifications.update(all => all.map(one => (one.id === id ? { ...one, unread } : one)));
  }
}
