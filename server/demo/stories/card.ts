import type { MediaKind } from '../../../src/records/media.ts';
import type { CardRow } from '../../community/visibility.ts';

/** Time since a card appeared. */
export type Age = { days?: number; hours?: number; minutes?: number };

type Attachment = { type: MediaKind; url: string; name: string };

export interface DemoComment {
  /** "asha", or "asha's mask". */
  by: string;
  text: string;
  pictures?: string[];
  likes?: string[];
  dislikes?: string[];
  replies?: DemoComment[];
}

export interface DemoCard {
  by: string;
  age: Age;
  title?: string;
  description?: string;
  tags?: string[];
  zone?: string;
  /** Stands first in its zone. */
  pinned?: boolean;
  /** Shares the card with this title again, in its words. */
  again?: string;
  pictures?: string[];
  attachments?: Attachment[];
  likes?: string[];
  dislikes?: string[];
  comments?: DemoComment[];
  /** Options with the members who chose them. */
  options?: { text: string; by?: string; votes?: string[] }[];
  ratings?: Record<string, number | null>;
  results?: { title: string; link: string; excerpt: string; picture?: string }[];
  columns?: Partial<Omit<CardRow, 'id'>>;
}

export const post = { type: 'Story.Post' } as const;
export const poll = { type: 'Story.Poll', poll_type: 'poll' } as const;
export const question = { type: 'Story.Poll', poll_type: 'recommend' } as const;
export const asksRating = { type: 'Story.Review', review_type: 'get_feedback' } as const;
export const givesRating = { type: 'Story.Review', review_type: 'give_feedback' } as const;
export const discovery = { type: 'Story.Discover' } as const;

/** A page from outside, with a picture or without. */
export function showcase(link: string, cover?: string): Partial<CardRow> {
  const domain = new URL(link).hostname;
  return { type: 'Story.Article', link, domain, cover_image: cover ? `/demo/${cover}.svg` : null };
}
