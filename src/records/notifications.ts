import type { Id, UtcTime } from './common.ts';

export interface Notification {
  id: Id;
  /** Address of a picture. */
  icon: string;
  /** Three lines of the list: the main one, a small one, and one that is cut at the edge. */
  message: [string, string, string];
  created_at: UtcTime;
  unread: 0 | 1;
  /** "zone_invite" leads to a zone, everything else to a card. */
  notification_type: string;
  /** The id of that zone or card. */
  data: { story_id: Id };
}

/** What the app has to open by itself after sign-in. */
export interface PendingAction {
  action: 'LOAD_ZONE' | '';
  data: { id: Id } | null;
}

export interface PushMessage {
  /** The member tapped it; otherwise it came while the app was open. */
  tap: boolean;
  /** Whom it was sent to, whichever identity is in use. Not every server tells it. */
  member_id?: Id;
  show_page: 'notification_stack' | 'story' | 'zone_chat' | 'chat';
  data_story_id?: Id;
  user_id?: Id;
}
