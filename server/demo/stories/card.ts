import type { MediaKind } from '../../../src/records/media.ts';
import type { CardRow } from '../../community/visibility.ts';
import { addressOf, articlePreview } from '../articles.ts';
import { articles, read } from './articles.ts';
import type { Article, ArticleName } from './articles.ts';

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
  /** The parts of this article are what the card has discovered. */
  results?: ArticleName;
  columns?: Partial<Omit<CardRow, 'id'>>;
}

export const post = { type: 'Story.Post' } as const;
export const poll = { type: 'Story.Poll', poll_type: 'poll' } as const;
export const question = { type: 'Story.Poll', poll_type: 'recommend' } as const;
export const asksRating = { type: 'Story.Review', review_type: 'get_feedback' } as const;
export const givesRating = { type: 'Story.Review', review_type: 'give_feedback' } as const;
export const discovery = { type: 'Story.Discover' } as const;

/** An article that is shown to the community, with its picture or without. Profiles show it by its preview alone. */
export function showcase(name: ArticleName, { cover = true } = {}): Partial<CardRow> {
  const { site, picture }: Article = articles[name];
  return {
    type: 'Story.Article',
    link: addressOf(name),
    domain: site,
    cover_image: cover && picture ? `/demo/${picture}.svg` : null,
    link_preview: articlePreview(read(name)),
  };
}

/** Neighbours from the first number to the last, who like, vote and come along. */
export function neighbours(first: number, last: number): string[] {
  return Array.from({ length: last - first + 1 }, (_, n) => `member${first + n}`);
}

/** How many neighbours gave which rating: `rated({ 10: 12, 7: 3 })`. */
export function rated(counts: Record<number, number>): Record<string, number> {
  const values = Object.entries(counts).flatMap(([value, count]) => Array<number>(count).fill(Number(value)));
  return Object.fromEntries(values.map((value, n) => [`member${n + 1}`, value]));
}
