/*
 * Lists the member's notifications, marks single ones as read and stores which cards notify; each
 * call goes straight through Api and nothing is kept in between.
 */
import { inject, Injectable } from '@angular/core';
import type { Notification } from '../../records/notifications';
import { Api, path } from './api';

export interface NotificationConfig {
  all_cards_in_my_feed: boolean;
  my_cards_only: boolean;
}

@Injectable({ providedIn: 'root' })
export class NotificationApi {
  private readonly api = inject(Api);

  async list(page: number): Promise<Notification[]> {
    const answer = await this.api.get<{ notifications: Notification[] }>(
      path`/me/notification/list?page=${page}&page_size=50`,
    );
    return answer.notifications;
  }

  /** Returns the new value of `unread`. */
  async markRead(id: string): Promise<Notification['unread']> {
    return (await this.api.post<Pick<Notification, 'unread'>>(path`/notification/${id}/read`)).unread;
  }

  /**
   * The fixed field is spread in last, so it wins over one of the same name in `config`. The
   * server's answer is dropped; only a rejection reaches the caller.
   */
  async configure(config: NotificationConfig): Promise<void> {
    // What concerns the member in person can't be switched off.
    await this.api.post('/user/set/notification-config', { notif_config: { ...config, all_about_me: true } });
  }
}
