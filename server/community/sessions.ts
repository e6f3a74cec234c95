/*
 * Starts sessions and turns the token of a request back into the viewer who acts. The database
 * holds just a hash of the secret, so startSession hands out the secret itself, and findSession
 * hashes what a token brings to find its row.
 */
import { randomBytes } from 'node:crypto';
import type { Language } from '../../src/records/common.ts';
import type { Database } from '../data/database.ts';
import type { Asked } from './addresses.ts';
import { hash } from './secrets.ts';
import { hasMask } from './viewer.ts';
import type { Viewer } from './viewer.ts';

type IdentityKind = 'member' | 'mask';

/** Both tokens of a session hold its secret; the word before it says which identity is meant. */
export function tokenFor(kind: IdentityKind, secret: string): string {
  return `${kind}.${secret}`;
}

export function startSession(db: Database, memberId: number): { id: number; secret: string } {
  // base64url has no dot, so splitting a token at the dot gives back the whole secret.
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

export function findSession(db: Database, token: string | undefined, asked: Asked): Session | undefined {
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
  // A mask token opens nothing while the member has no mask, even though its secret is right.
  if (masked && !hasMask(db, row.member_id)) return undefined;
  // A mask goes by the negated id of its member: member 7 acts as 7, or as -7 when masked.
  // Suspended members get a session too, marked as such.
  return {
    secret,
    suspended: row.status === 'suspended',
    viewer: {
      memberId: row.member_id,
      identityId: masked ? -row.member_id : row.member_id,
      masked,
      sessionId: row.id,
      language: row.language,
      ...asked,
    },
  };
}
