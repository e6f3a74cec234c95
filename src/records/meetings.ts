import type { Id } from './common.ts';

export interface VideoAccount {
  /** "IDLE": free. */
  status: string;
  account_id: Id;
  auth: string;
}

export interface Meeting {
  join_url: string;
  /** For the member who called the meeting. */
  start_url: string;
}
