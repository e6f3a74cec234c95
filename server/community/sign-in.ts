import type { Language } from '../../src/records/common.ts';
import type { Database } from '../data/database.ts';
import { Refusal } from '../http/refusal.ts';
import type { Call } from '../http/route.ts';
import { addMask, addMember } from './new-member.ts';
import { isNumber } from './phone-numbers.ts';
import { hash, randomName } from './secrets.ts';
import { ownerOf, userNameIn } from './sign-in-names.ts';
import { hour } from './times.ts';
import { acceptInvitations } from './zone-invitations.ts';

const triesInAnHour = 10;
const codeLife = hour / 4;

/** A code to send; it replaces an earlier one. */
export function makeCode(db: Database, userName: string): string {
  const code = randomName(6, 'abcdefghijkmnpqrstuvwxyz23456789');
  storeCode(db, userName, code);
  return code;
}

export function storeCode(db: Database, userName: string, code: string): void {
  db.run('INSERT OR REPLACE INTO sign_in_codes (user_name, code_hash, expires_at) VALUES (?, ?, ?)', [
    userName,
    hash(code),
    Date.now() + codeLife,
  ]);
}

/** True once for the code sent last, and again for the same request: its answer may have got lost. */
export function useCode(db: Database, userName: string, code: string, requestId = ''): boolean {
  return (
    db.run(
      `UPDATE sign_in_codes SET used_by = :request
      WHERE user_name = :userName AND code_hash = :code AND expires_at > :now
        AND (used_by IS NULL OR used_by = nullif(:request, ''))`,
      { userName, code: hash(code), now: Date.now(), request: requestId },
    ).changes === 1
  );
}

/** Guessing is limited per address and over all its codes, so a new code brings no new guesses. */
export function refuseTooManyTries(db: Database, userName: string): void {
  const now = Date.now();
  const since = now - hour;
  // A clock that was set back leaves tries in the future, which would lock the address until then.
  db.run('DELETE FROM sign_in_tries WHERE tried_at <= ? OR tried_at > ?', [since, now]);
  const tries = db.column<number>('SELECT tried_at FROM sign_in_tries WHERE user_name = ? ORDER BY tried_at', [
    userName,
  ]);
  if (tries.length < triesInAnHour) return;
  const minutes = Math.max(1, Math.ceil((tries[tries.length - triesInAnHour] - since) / 60_000));
  const words = {
    english: `Too many tries. Please try again in ${minutes} ${minutes === 1 ? 'minute' : 'minutes'}`,
    hindi: `बहुत बार कोशिश हो चुकी है। कृपया ${minutes} मिनट बाद फिर कोशिश करें`,
  };
  throw new Refusal(words, 429);
}

export function countTry(db: Database, userName: string): void {
  db.run('INSERT INTO sign_in_tries VALUES (?, ?)', [userName, Date.now()]);
}

export function forgiveTries(db: Database, userName: string): void {
  db.run('DELETE FROM sign_in_tries WHERE user_name = ?', [userName]);
}

interface Account {
  id: number;
  status: 'active' | 'suspended' | 'deleted';
  is_first_time: 0 | 1;
  is_profile_complete: 0 | 1;
  language: Language;
}

export function findAccount(db: Database, userName: string): Account | undefined {
  return db.one<Account>('SELECT id, status, is_first_time, is_profile_complete, language FROM members WHERE id = ?', [
    ownerOf(db, userName) ?? null,
  ]);
}

/** For answers to whoever isn't signed in yet. */
export function languageOfAccount(db: Database, body: unknown): Language {
  const { user_name } = (body ?? {}) as { user_name?: unknown };
  const name = typeof user_name === 'string' ? userNameIn(user_name) : undefined;
  return (name && findAccount(db, name)?.language) || 'english';
}

/** The first sign-in of an address: a member with an empty mask, in the zones that the address was invited to. */
export function welcome(call: Pick<Call, 'db' | 'outbox'>, userName: string): Account {
  const { db } = call;
  const byNumber = isNumber(userName);
  const id = addMember(db, { [byNumber ? 'phone' : 'email']: userName, created_at: Date.now() });
  if (byNumber) db.run('UPDATE identities SET mobile_number = ? WHERE id = ?', [userName, id]);
  addMask(db, id);
  acceptInvitations(call, userName, id);
  return { id, status: 'active', is_first_time: 1, is_profile_complete: 0, language: 'english' };
}
