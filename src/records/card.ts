import type { Comment } from './comments.ts';
import { isOn } from './common.ts';
import type { Flag, Id, ImageRef, UtcTime } from './common.ts';
import type { Attachment, LinkPreview } from './media.ts';
import type { LocationAddress, MemberSummary } from './members.ts';
import type { ZoneType } from './zones.ts';

/** A card in a member's lists. Its `id` is the entry's; the card's own stands in `feed`. */
export interface FeedItem {
  id: Id;
  feed: Story;
  user: StoryViewerState;
}

export interface Story {
  id: Id;
  type: 'Story.Post' | 'Story.Poll' | 'Story.Review' | 'Story.Discover' | 'Story.Article';
  user: MemberSummary;
  published_at: UtcTime;
  /** May hold mentions, like the description. */
  title: string;
  /** Plain text on an article. */
  description: string;
  attachments: Attachment[];
  link_preview: LinkPreview | null;
  zone: StoryZone | null;
  /** Exactly "allmembers" or exactly "allfollowers" marks that audience. */
  hashtags: string[];
  target_method: 'everyone' | 'category' | 'followers' | 'age_range' | 'location' | 'gender';
  target_values: '' | { min: number; max: number } | LocationAddress | string;
  likes: number;
  dislikes: number;
  shares: number;
  /** All of them; in lists the earlier ones of a long conversation by id alone. */
  comments: (Comment | { id: Id })[];
  /** The last five. Of long ones lists have the beginning. */
  latest_comments: Comment[];
  /** Who wrote the first card, when this one shares it again. */
  originally_posted_user: { id: Id; name: string } | null;
  /** The first card, even after several shares. */
  original_story_id: Id | null;
  /** Pinned in its zone. */
  pinstatus: boolean;
  permalink: string;
  websocket_channel: string;

  // Poll
  /** "recommend": a question, whose options are the members' recommendations. */
  poll_type?: 'poll' | 'recommend';
  options?: PollOption[];
  /** All answers there are, where a list leaves some out; `votes` counts those for all of them. */
  options_count?: number;

  // Review
  /** "give_feedback": the author has rated too. */
  review_type?: 'give_feedback' | 'get_feedback';
  votes?: number;
  average?: number;
  /** How often each value from 0 to 10 was given. */
  graph_data?: number[];
  /** The viewer's own rating and nobody else's; empty for "not sure". */
  responses?: { user: { id: Id }; percentage: number }[];

  // Discover
  /** All results there are; `results` holds the first ten. */
  opinions_count?: number;
  results?: DiscoverResult[];
  discoveries?: string;

  // Article
  link?: string;
  domain?: string;
  cover_image?: ImageRef;
}

export interface StoryZone {
  id: Id;
  name: string;
  zone_type: ZoneType;
  content_sharable: boolean;
  deleted_at: UtcTime | null;
}

/** How the viewer stands to a card. */
export interface StoryViewerState {
  liked: Flag;
  disliked: Flag;
  commented: Flag;
  /** Voted, recommended or rated. */
  is_answered: Flag;
  /** The options voted for. */
  user_responses: Id[];
  shareable: boolean;
  /** The card's tags that the viewer follows, and the others. */
  common_tags: string[];
  uncommon_tags: string[];
  comment_reactions: Record<Id, 'LIKE' | 'DISLIKE'>;
  comment_reply_reactions: Record<Id, 'LIKE' | 'DISLIKE'>;
}

export interface PollOption {
  id: Id;
  name: string;
  response_count: number;
  user: { id: Id; name: string };
}

export interface DiscoverResult {
  feed: {
    title: string;
    link: string;
    domain: string;
    excerpt: string;
    permalink: string;
    cover_image?: ImageRef;
  };
}

export type CardMethod = 'rate' | 'post' | 'poll' | 'ask' | 'discover' | 'showcase';

/** What the card asks of its readers; null for a kind that this version doesn't know. */
export function cardMethod(card: Pick<Story, 'type' | 'poll_type'>): CardMethod | null {
  switch (card.type) {
    case 'Story.Review':
      return 'rate';
    case 'Story.Post':
      return 'post';
    case 'Story.Poll':
      return card.poll_type === 'poll' ? 'poll' : 'ask';
    case 'Story.Discover':
      return 'discover';
    case 'Story.Article':
      return 'showcase';
    default:
      return null;
  }
}

export function isQuestion(card: Pick<Story, 'type' | 'poll_type'>): boolean {
  return card.type === 'Story.Poll' && card.poll_type === 'recommend';
}

/** Of many answers lists show the ten with the most votes and those that the viewer gave or voted for, in their order. */
export function answersInList(options: PollOption[], own: readonly Id[]): PollOption[] {
  const best = new Set(options.toSorted((a, b) => b.response_count - a.response_count).slice(0, 10));
  // One that is on its way has no id yet.
  return options.filter(option => best.has(option) || !option.id || own.includes(option.id));
}

/** The viewer has voted, recommended or rated. */
export function isAnswered(viewer: Pick<StoryViewerState, 'is_answered'>): boolean {
  return isOn(viewer.is_answered);
}

/** Whether the viewer may pass the card on; a zone can keep its cards to itself. */
export function mayShare({ feed, user }: FeedItem): boolean {
  return user.shareable && (!feed.zone || feed.zone.content_sharable);
}
