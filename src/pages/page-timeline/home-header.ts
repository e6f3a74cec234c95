import { Component, computed, inject, output } from '@angular/core';
import { chatbubbleEllipsesOutline, notificationsOutline, personAddOutline, searchOutline } from 'ionicons/icons';
import { BadgeButton } from '../../components/layout/badge-button';
import { Icon } from '../../components/layout/icon';
import { TabHeader } from '../../components/layout/tab-header';
import { Invitations } from '../../components/members/invitations';
import { Navigation } from '../../providers/navigation';
import { ProfileService } from '../../providers/profile';

/** What the home tab leads to: the feed's search, news, chats and invitations. */
@Component({
  selector: 'home-header',
  imports: [BadgeButton, Icon, TabHeader],
  template: `
    <tab-header>
      <button type="button" class="icon-button" aria-label="Search" (click)="openSearch.emit()">
        <app-icon [icon]="icons.search" aria-hidden="true" />
      </button>
      <badge-button label="Notifications" [icon]="icons.bell" [count]="news()" (click)="notifications()" />
      <badge-button label="Chats" [icon]="icons.chats" [count]="unread()" [highest]="uncapped" (click)="chatList()" />
      <button type="button" class="icon-button" aria-label="Invite" (click)="addMember()">
        <app-icon [icon]="icons.invite" aria-hidden="true" />
      </button>
    </tab-header>
  `,
})
export class HomeHeader {
  readonly openSearch = output();

  private readonly invitations = inject(Invitations);
  private readonly navigation = inject(Navigation);
  private readonly profile = inject(ProfileService);

  protected readonly uncapped = Infinity;
  protected readonly icons = {
    search: searchOutline,
    bell: notificationsOutline,
    chats: chatbubbleEllipsesOutline,
    invite: personAddOutline,
  };
  protected readonly news = computed(() => this.profile.me()?.new_notification_count);
  protected readonly unread = computed(() => this.profile.me()?.unread_messages_count);

  protected notifications(): void {
    if (this.news()) void this.profile.clearNotificationCount();
    void this.navigation.push('NotificationListPage');
  }

  protected chatList(): void {
    void this.navigation.push('ChatListPage');
  }

  protected addMember(): void {
    void this.invitations.open('from timeline -');
  }
}
