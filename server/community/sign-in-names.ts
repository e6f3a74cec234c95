import type { Database } from '../data/database.ts';
import { refuse } from '../http/refusal.ts';
import type { Call } from '../http/route.ts';
import { sendConfirmation } from './confirmations.ts';
import { isEmailAddress } from './email-addresses.ts';
import { isNumber, phoneNumber } from './phone-numbers.ts';

/** The address or number that somebody signs in with, as it is stored. */
export function readUserName(typed = ''): string {
  const address = typed.trim().toLowerCase();
  if (isEmailAddress(address)) return address;
  return phoneNumber(typed) ?? refuse('Please enter a valid e-mail address or phone number');
}

/** The member whose account a name opens. */
export function ownerOf(db: Database, userName: string): number | undefined {
  return db.value<number>(`SELECT id FROM members WHERE ${isNumber(userName) ? 'phone' : 'email'} = ?`, [userName]);
}

/**
 * After a member has written an address or number on card or profile. One slip of the finger would hand the account to
 * a stranger: a new name opens nothing until its owner has confirmed it, and the former one goes on working.
 */
export function changeNames(
  call: Pick<Call, 'db' | 'viewer' | 'outbox' | 'community'>,
  written: { email?: string; number?: string },
): void {
  const { db, viewer } = call;
  const email = written.email === undefined ? undefined : emailOf(written.email);
  // What is no number, such as "0", is shown and compared with nobody's.
  const phone = written.number === undefined ? undefined : (phoneNumber(written.number) ?? '');
  for (const name of [email, phone]) {
    if (!name) continue;
    const owner = ownerOf(db, name);
    if (owner === undefined) sendConfirmation(call, name);
    else if (owner !== viewer.memberId) refuse(belongsToAnother(name));
  }
  if (email !== undefined) {
    db.run(
      `UPDATE members SET new_email = nullif(nullif(:email, email), ''), email = CASE WHEN :email <> '' THEN email END
      WHERE id = :member`,
      { email, member: viewer.memberId },
    );
  }
  if (phone === '') db.run('UPDATE members SET phone = NULL WHERE id = ?', [viewer.memberId]);
  if (db.value('SELECT coalesce(email, phone) FROM members WHERE id = ?', [viewer.memberId]) === null) {
    refuse('Please keep what you sign in with until you have confirmed another address or number');
  }
}

function emailOf(typed: string): string {
  const address = typed.trim().toLowerCase();
  if (/^(null|)$/.test(address)) return '';
  return isEmailAddress(address) ? address : refuse('Please enter a valid e-mail address');
}

export function belongsToAnother(name: string): string {
  return `Sorry, this ${isNumber(name) ? 'number' : 'e-mail address'} belongs to another member`;
}
