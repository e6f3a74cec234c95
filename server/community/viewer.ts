import type { Id, Language } from '../../src/records/common.ts';
import type { Database } from '../data/database.ts';
import type { Asked } from './addresses.ts';

/** Who asks: a member, as one of the member's identities. */
export interface Viewer extends Asked {
  memberId: number;
  /** The member's id, or its negative while the mask is in use. */
  identityId: number;
  masked: boolean;
  sessionId: number;
  language: Language;
}

export function hasMask(db: Database, memberId: number): boolean {
  return db.value('SELECT 1 FROM identities WHERE id = ?', [-memberId]) === 1;
}

/**
 * The id of an identity as the viewer gets it: "5" for a member, "5_mask" for the viewer's own mask,
 * "_…" for somebody else's mask, from which nobody can tell the owner.
 */
export function idFor(viewer: Viewer, identity: { id: number; public_id: string }): Id {
  return identity.id === -viewer.memberId ? `${viewer.memberId}_mask` : identity.public_id;
}

/** The identity that an id names for this viewer, masks included. */
export function identityOf(db: Database, viewer: Viewer, id: Id): number | undefined {
  if (id.startsWith('_')) return db.value<number>('SELECT id FROM identities WHERE public_id = ?', [id]);
  if (id === `${viewer.memberId}_mask`) return hasMask(db, viewer.memberId) ? -viewer.memberId : undefined;
  return memberOf(db, viewer, id);
}

/**
 * The member that an id names, for requests whose effect everybody sees: here a mask is nobody,
 * or its owner would be known. The viewer's own mask still stands for the viewer.
 */
export function memberOf(db: Database, viewer: Viewer, id: Id): number | undefined {
  if (id === `${viewer.memberId}_mask`) return viewer.memberId;
  return /^[1-9]\d{0,14}$/.test(id) ? db.value<number>('SELECT id FROM members WHERE id = ?', [Number(id)]) : undefined;
}
