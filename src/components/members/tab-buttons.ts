/*
 * Shows three header buttons and turns each tap into a pushed page or an invitation. Both badge
 * counts are computed from the profile that the profile service holds, so they follow it without a
 * call from here. The handlers start their work and don't wait for it.
 */
import { Component, computed, inject, input } from '@angular/core';
import { chatbubbleEllipsesOutline, notificationsOutline, personAddOutline } from 'ionicons/icons';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { ProfileService } from '../../providers/profile';
import { BadgeButton } from '../layout/badge-button';
import { Icon } from '../layout/icon';
import { Invitations } from './invitations';

/** What the header of every tab leads to: news, chats and invitations. */
@Component({
  selector: 'tab-buttons',
  imports: [BadgeButton, Icon],
  template: `
    <badge-button
      [label]="news()['notifications']"
      [icon]="icons.bell"
      [count]="newsCount()"
      (click)="notifications()"
    />
    <badge-button
      [label]="chats()['chats']"
      [icon]="icons.chats"
      [count]="chatCount()"
      [highest]="uncapped"
      (click)="chatList()"
    />
    <button type="button" class="icon-button" [attr.aria-label]="menu()['send_invites']" (click)="addMember()">
      <app-icon [icon]="icons.invite" aria-hidden="true" />
    </button>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class TabButtons {
  /** Where the member asks for invitations, as the analytics know it. */
  readonly place = input.required<string>();

  private readonly invitations = inject(Invitations);
  private readonly navigation = inject(Navigation);
  private readonly profile = inject(ProfileService);
  private readonly languages = inject(LanguagesProvider);

  protected readonly news = this.languages.section('NOTIFICATIONLIST');
  protected readonly chats = this.languages.section('CHATLIST');
  protected readonly menu = this.languages.section('HAMBURGER');
  /**
   * Bound to `highest` of the chats button alone, so no number of unread messages lies above that
   * limit.
   */
  protected readonly uncapped = Infinity;
  protected readonly icons = {
    bell: notificationsOutline,
    chats: chatbubbleEllipsesOutline,
    invite: personAddOutline,
  };
  /**
   * Undefined as long as `me()` gives no profile, so the badge then gets no number instead of a 0.
   */
  protected readonly newsCount = computed(() => this.profile.me()?.new_notification_count);
  protected readonly chatCount = computed(() => this.profile.me()?.unread_messages_count);

  protected notifications(): void {
    // With a count of 0 or none there is nothing to clear, and the call is skipped. The page is
    // pushed without waiting for the clearing, so a slow server doesn't hold up the tap.
    if (this.newsCount()) void this.profile.clearNotificationCount();
    void this.navigation.push('NotificationListPage');
  }

  protected chatList(): void {
    void this.navigation.push('ChatListPage');
  }

  protected addMember(): void {
    void this.invitations.open(this.place());
  }
}
