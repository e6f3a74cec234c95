import { createHash, randomBytes } from 'node:crypto';
import type { Id, Language } from '../../src/records/common.ts';
import type { Database } from '../data/database.ts';

/** Who asks: a member, as one of the member's identities. */
export interface Viewer {
  memberId: number;
  /** The member's id, or its negative while the mask is in use. */
  identityId: number;
  masked: boolean;
  sessionId: number;
  language: Language;
  /** How the server was addressed, for the addresses of its own files. */
  origin: string;
}

export type IdentityKind = 'member' | 'mask';

/** Both tokens of a session hold its secret; the word before it says which identity is meant. */
export function tokenFor(kind: IdentityKind, secret: string): string {
  return `${kind}.${secret}`;
}

export function startSession(db: Database, memberId: number): { id: number; secret: string } {
  const secret = randomBytes(24).toString('base64url');
  return {
    secret,
    id: db.insert('sessions', { secret_hash: hash(secret), member_id: memberId, created_at: Date.now() }),
  };
}

export interface Session {
  viewer: Viewer;
  secret: string;
  suspended: boolean;
}

export function findSession(db: Database, token: string | undefined, origin: string): Session | undefined {
  const [kind, secret] = (token ?? '').split('.');
  if (!secret || (kind !== 'member' && kind !== 'mask')) return undefined;
  const row = db.one<{ id: number; member_id: number; status: string; language: Language }>(
    `
    SELECT sessions.id, member_id, status, language FROM sessions JOIN members ON members.id = member_id
    WHERE secret_hash = ? AND status <> 'deleted'`,
    [hash(secret)],
  );
  if (!row) return undefined;
  const masked = kind === 'mask';
  if (masked && !hasMask(db, row.member_id)) return undefined;
  return {
    secret,
    suspended: row.status === 'suspended',
    viewer: {
      memberId: row.member_id,
      identityId: masked ? -row.member_id : row.member_id,
      masked,
      sessionId: row.id,
      language: row.language,
      origin,
    },
  };
}

export function hasMask(db: Database, memberId: number): boolean {
  return db.value('SELECT 1 FROM identities WHERE id = ?', [-memberId]) === 1;
}

export function hash(secret: string): string {
  return createHash('sha256').update(secret).digest('base64url');
}

const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** Letters and digits that nobody can guess: channel names, ids of masks, invite codes. */
export function randomName(length = 20, from = letters): string {
  let name = '';
  while (name.length < length) {
    // Bytes above the last whole multiple would make some letters likelier than others.
    for (const byte of randomBytes(length)) {
      if (byte < 256 - (256 % from.length) && name.length < length) name += from[byte % from.length];
    }
  }
  return name;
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
