import type { Words } from '../../src/records/common.ts';
import { isEmail } from '../../src/text/identifier.ts';
import { isNumber, phoneNumber } from '../../src/text/phone-numbers.ts';
import type { Database } from '../data/database.ts';
import { refuse } from '../http/refusal.ts';
import type { Call } from '../http/route.ts';
import { sendConfirmation } from './confirmations.ts';
import { readEmailAddress } from './email-addresses.ts';

/** The address or number that somebody signs in with, as it is stored. */
export function readUserName(typed = ''): string {
  return (
    userNameIn(typed) ??
    refuse({ english: 'Please enter a valid e-mail address or phone number', hindi: 'कृपया सही ईमेल पता या फ़ोन नंबर लिखें' })
  );
}

export function userNameIn(typed: string): string | undefined {
  const address = typed.trim().toLowerCase();
  return isEmail(address) ? address : phoneNumber(typed);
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
    refuse({
      english: 'You sign in with this. Please keep it until you have confirmed another address or number',
      hindi: 'आप इसी से साइन इन करते हैं। जब तक नए पते या नंबर की पुष्टि न हो जाए, इसे रहने दें',
    });
  }
}

function emailOf(typed: string): string {
  return /^\s*(null)?\s*$/i.test(typed) ? '' : readEmailAddress(typed);
}

export function belongsToAnother(name: string): Words {
  return isNumber(name)
    ? { english: 'Sorry, this number belongs to another member', hindi: 'माफ़ कीजिए, यह नंबर किसी और सदस्य का है' }
    : {
        english: 'Sorry, this e-mail address belongs to another member',
        hindi: 'माफ़ कीजिए, यह ईमेल पता किसी और सदस्य का है',
      };
}
