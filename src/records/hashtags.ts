import type { Category, Language } from './common.ts';

/** Who follows fewer #tags gets all cards that are for everybody: so few say too little, and more of them bring nothing more. */
export const ENOUGH_TAGS = 5;

/** The two lists in which members keep their tags. */
export type TagGroup = 'WORK' | 'LIFE';

/** A tag as the app sends it. */
export interface HashtagRef {
  /** Base64 of the name without "#". */
  hashtag: string;
  language: Language;
  /** Only when a tag moves to another category. */
  hashtag_type?: TagGroup | 'life' | 'work' | 'both';
}

interface Hashtag {
  name: string;
  /** Empty: in no category yet. */
  hashtag_group_type: Category | '';
  followers_count: number;
  /** Cards that the viewer may see. */
  stories_count: number;
}

export interface HashtagEntry {
  hashtag: Hashtag;
  is_following: boolean;
}

export interface TagSearchResult {
  hashtags: HashtagEntry[];
  /** Over all pages. */
  total_count: number;
}

export interface TagCount {
  name: string;
  followers_count: number;
  stories_count: number;
}

/** A tag of a zone; its category is the one it has in that zone. */
export interface ZoneHashtag extends HashtagEntry {
  /** Added since the viewer last cleared the marks. */
  new: 0 | 1;
}

export interface InterestCategory {
  name: string;
  hashtags: { name: string; pretty_name: string }[];
}
