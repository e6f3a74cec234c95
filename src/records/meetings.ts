import type { Id, Words } from './common.ts';

/** At once. */
export const MOST_CALLED = 1000;
export const TOO_MANY_CALLED: Words = {
  english: 'Sorry, up to 1,000 members can be called at once',
  hindi: 'माफ़ कीजिए, एक बार में 1,000 सदस्यों तक को ही बुलाया जा सकता है',
};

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
