import type { Language } from '../../src/records/common.ts';
import { isNumber } from '../../src/text/phone-numbers.ts';
import type { Database } from '../data/database.ts';
import { Refusal } from '../http/refusal.ts';
import { addMask, addMember } from './new-member.ts';
import { hash, randomName } from './secrets.ts';
import { ownerOf, userNameIn } from './sign-in-names.ts';
import { hour } from './times.ts';

const triesInAnHour = 10;
const codesInAnHour = 10;
const codeLife = hour / 4;
/** So many letters that no number of guesses finds them. */
const longCode = 12;

/**
 * A code to send, in place of an earlier one. Undefined where many went out within the hour: the last of them, a long one,
 * still works. Whoever asks in somebody else's name fills no mailbox and locks nobody out.
 */
export function makeCode(db: Database, userName: string): string | undefined {
  const { sent, wrong } = triesOf(db, userName);
  const works = db.value('SELECT 1 FROM sign_in_codes WHERE user_name = ? AND used_by IS NULL AND expires_at > ?', [
    userName,
    Date.now(),
  ]);
  if (works && sent >= codesInAnHour) return undefined;
  countTry(db, userName, { code_sent: true });
  const isLong = sent + 1 >= codesInAnHour || wrong >= triesInAnHour;
  const code = randomName(isLong ? longCode : 6, 'abcdefghijkmnpqrstuvwxyz23456789');
  storeCode(db, userName, code);
  return code;
}

export function storeCode(db: Database, userName: string, code: string): void {
  db.run('DELETE FROM sign_in_codes WHERE expires_at <= ?', [Date.now()]);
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

/**
 * Guessing is limited per address and over all its short codes. A long one still opens the account then, so nobody is kept
 * out by others who guess.
 */
export function refuseGuessing(db: Database, userName: string, code: string): void {
  if (code.length >= longCode || triesOf(db, userName).wrong < triesInAnHour) return;
  const words = {
    english: 'Too many tries. Please ask for a new code',
    hindi: 'बहुत बार कोशिश हो चुकी है। कृपया नया कोड माँगें',
  };
  throw new Refusal(words, 429);
}

/** What has happened to an address within the last hour. */
function triesOf(db: Database, userName: string): { sent: number; wrong: number } {
  const now = Date.now();
  // A clock that was set back leaves tries in the future, which would count until then.
  db.run('DELETE FROM sign_in_tries WHERE tried_at <= ? OR tried_at > ?', [now - hour, now]);
  return db.one(
    'SELECT total(code_sent) AS sent, total(NOT code_sent) AS wrong FROM sign_in_tries WHERE user_name = ?',
    [userName],
  )!;
}

/** Nobody finds a long code by guessing, so those aren't counted: there could be millions of them. */
export function countGuess(db: Database, userName: string, code: string): void {
  if (code.length < longCode) countTry(db, userName, { code_sent: false });
}

function countTry(db: Database, user_name: string, kind: { code_sent: boolean }): void {
  db.insert('sign_in_tries', { user_name, tried_at: Date.now(), ...kind });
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
export function languageOfAccount(db: Database, body: unknown): Language | undefined {
  const { user_name } = (body ?? {}) as { user_name?: unknown };
  const name = typeof user_name === 'string' ? userNameIn(user_name) : undefined;
  return name === undefined ? undefined : findAccount(db, name)?.language;
}

/** The first sign-in of an address: an account with an empty mask, for which the membership card is still to come. */
export function welcome(db: Database, userName: string, language: Language): Account {
  const byNumber = isNumber(userName);
  const id = addMember(db, { [byNumber ? 'phone' : 'email']: userName, language, created_at: Date.now() });
  if (byNumber) db.run('UPDATE identities SET mobile_number = ? WHERE id = ?', [userName, id]);
  addMask(db, id);
  return { id, status: 'active', is_first_time: 1, is_profile_complete: 0, language };
}
