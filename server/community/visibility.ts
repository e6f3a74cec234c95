import type { Database } from '../data/database.ts';
import { notFound } from '../http/refusal.ts';
import type { Viewer } from './viewer.ts';

/**
 * Condition on `cards`: what the member `:member` may see. Cards of a private zone belong to its members,
 * all others to everybody, and deleted ones to nobody.
 */
export const visible = `cards.deleted_at IS NULL AND (cards.private_zone_id IS NULL
  OR cards.private_zone_id IN (SELECT zone_id FROM zone_members WHERE member_id = :member))`;

/**
 * The same for lists that gather cards from everywhere. While the member wears the mask (`:masked`), those of private zones stand
 * on their zone's page alone: among so few readers an answer tells whose mask it is.
 */
export const gathered = `${visible} AND (:masked = 0 OR cards.private_zone_id IS NULL)`;

export interface CardRow {
  id: number;
  type: 'Story.Post' | 'Story.Poll' | 'Story.Review' | 'Story.Discover' | 'Story.Article';
  author_id: number;
  published_at: number;
  title: string;
  description: string;
  attachments: string;
  link_preview: string | null;
  zone_id: number | null;
  private_zone_id: number | null;
  audience: 'allmembers' | 'allfollowers' | null;
  target_method: 'everyone' | 'age_range' | 'location' | 'gender';
  target_values: string;
  original_card_id: number | null;
  shares: number;
  channel: string;
  poll_type: 'poll' | 'recommend' | null;
  review_type: 'give_feedback' | 'get_feedback' | null;
  link: string | null;
  domain: string | null;
  cover_image: string | null;
}

/** The card that a request names. One that the viewer may not see is refused like one that doesn't exist. */
export function findCard(db: Database, viewer: Viewer, id: string | undefined): CardRow {
  return (
    db.one<CardRow>(`SELECT * FROM cards WHERE id = :id AND ${visible}`, { id: rowId(id), member: viewer.memberId }) ??
    notFound('card')
  );
}

/** A record's id from a request; no text that isn't one finds anything. */
export function rowId(id = ''): number {
  return /^[1-9]\d{0,14}$/.test(id) ? Number(id) : 0;
}

/** Whether the viewer is the member behind an identity, whichever identity is in use. */
export function isOwn(viewer: Viewer, identityId: number): boolean {
  return Math.abs(identityId) === viewer.memberId;
}
