import type { Database } from '../data/database.ts';
import { Refusal, refuse } from '../http/refusal.ts';
import { isEmailAddress } from './email-addresses.ts';
import { addMask, addMember } from './new-member.ts';
import { hash, randomName } from './secrets.ts';
import { joinZone } from './zone-members.ts';

const hour = 3_600_000;
const triesInAnHour = 10;
const codeLife = hour / 4;

const phoneNumber = /^\+\d{1,4}-\d{4,14}$/;

/** The address or number that a member signs in with, as it is stored. */
export function readUserName(typed = ''): string {
  const name = typed.trim().toLowerCase();
  if (!isEmailAddress(name) && !phoneNumber.test(name)) {
    refuse('Please enter a valid e-mail address or phone number');
  }
  return name;
}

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

/** True once for the code sent last. */
export function useCode(db: Database, userName: string, code: string): boolean {
  return (
    db.run('DELETE FROM sign_in_codes WHERE user_name = ? AND code_hash = ? AND expires_at > ?', [
      userName,
      hash(code),
      Date.now(),
    ]).changes === 1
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
  throw new Refusal(`Too many tries. Please try again in ${minutes} minutes`, 429);
}

export function countTry(db: Database, userName: string): void {
  db.run('INSERT INTO sign_in_tries VALUES (?, ?)', [userName, Date.now()]);
}

export function forgiveTries(db: Database, userName: string): void {
  db.run('DELETE FROM sign_in_tries WHERE user_name = ?', [userName]);
}

export interface Account {
  id: number;
  status: 'active' | 'suspended' | 'deleted';
  is_first_time: 0 | 1;
  is_profile_complete: 0 | 1;
}

export function findAccount(db: Database, userName: string): Account | undefined {
  const columns = 'members.id, status, is_first_time, is_profile_complete';
  return userName.startsWith('+')
    ? db.one(`SELECT ${columns} FROM members JOIN identities ON identities.id = members.id WHERE mobile_number = ?`, [
        userName,
      ])
    : db.one(`SELECT ${columns} FROM members WHERE email = ?`, [userName]);
}

/** After a change of a member's card: who has neither an address nor a number to sign in with could never come back. */
export function refuseWithoutSignIn(db: Database, memberId: number): void {
  const { email, mobile_number } = db.one<{ email: string | null; mobile_number: string }>(
    'SELECT email, mobile_number FROM members JOIN identities USING (id) WHERE id = ?',
    [memberId],
  )!;
  if (!email && !phoneNumber.test(mobile_number)) refuse('Please update email address or phone number');
}

/** The first sign-in of an address: a member with an empty mask, in the zones that the address was invited to. */
export function welcome(db: Database, userName: string): Account {
  const now = Date.now();
  const byNumber = userName.startsWith('+');
  const id = addMember(db, { email: byNumber ? null : userName, created_at: now });
  if (byNumber) db.run('UPDATE identities SET mobile_number = ? WHERE id = ?', [userName, id]);
  addMask(db, id);
  const zones = db.column<number>(
    `
    SELECT zone_id FROM invitations JOIN zones ON zones.id = zone_id WHERE user_name = ? AND deleted_at IS NULL ORDER BY invited_at`,
    [userName],
  );
  for (const zone of zones) {
    joinZone(db, zone, id);
    db.insert('pending_actions', { member_id: id, action: 'LOAD_ZONE', zone_id: zone });
  }
  db.run('DELETE FROM invitations WHERE user_name = ?', [userName]);
  return { id, status: 'active', is_first_time: 1, is_profile_complete: 0 };
}
