import type { Id } from './common.ts';
import type { HashtagRef } from './hashtags.ts';
import type { SentAttachment } from './media.ts';
import type { LocationAddress } from './members.ts';

export interface AgeBand {
  min: number;
  max: number;
}

/** A card on its way to the server; its texts are Base64. The server expects the fields in this order. */
export interface StoryCreateRequest {
  title: string;
  target_method: 'everyone' | 'age_range' | 'location';
  attachments: SentAttachment[];
  description: string;
  hashtags: HashtagRef[];
  /** The first card, when this one shares it again. */
  original_story_id?: Id;
  zone_id?: Id;
  target_values: '' | AgeBand | LocationAddress;

  // Poll and question
  options?: string[];
  type?: 'poll' | 'recommend' | 'get_feedback' | 'give_feedback';

  // Review with the author's own rating
  percentage?: number;
  review_description?: string;

  /** The same each time that this very card is sent, so that the server publishes it once. */
  request_id?: string;
}

/** A showcase shared again goes out as it was received. */
export interface ShowcaseCreateRequest {
  cover_image?: string;
  description: string;
  title: string;
  target_method: 'everyone';
  /** Plain names. */
  hashtags: string[];
  url?: string;
  original_story_id: Id;
  target_values: '';
  /** Empty without a zone. */
  zone_id: Id;
  request_id?: string;
}
