import type { FeedItem } from '../../records/card';

/** The cards of one tag, on their way from a page of tags to the page that shows them. */
export interface TagFilter {
  tag: string;
  /** The member follows the tag. */
  followed: boolean;
  cards: FeedItem[];
}

/** The same from a page with all tags, and the list in which this one stands there. */
export interface PickedTag extends TagFilter {
  segment: 'work' | 'life';
}
