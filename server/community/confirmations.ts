import type { Language } from '../../src/records/common.ts';
import { isNumber } from '../../src/text/phone-numbers.ts';
import type { Database } from '../data/database.ts';
import { refuse, wordsIn } from '../http/refusal.ts';
import type { Call } from '../http/route.ts';
import { hash, randomName } from './secrets.ts';
import { readConfig } from './settings.ts';
import { day } from './times.ts';
import { acceptInvitations } from './zone-invitations.ts';

const mostInADay = 10;

/**
 * Asks whoever gets what is sent to a new name. One message a day, however often the name is written, and only a few by one
 * member: they go to strangers too.
 */
export function sendConfirmation(
  { db, viewer, outbox, community }: Pick<Call, 'db' | 'viewer' | 'outbox' | 'community'>,
  userName: string,
): void {
  const now = Date.now();
  db.run('DELETE FROM confirmations WHERE expires_at <= ?', [now]);
  const secret = randomName();
  const { changes } = db.run(
    'INSERT OR IGNORE INTO confirmations (link_hash, member_id, user_name, expires_at) VALUES (?, ?, ?, ?)',
    [hash(secret), viewer.memberId, userName, now + day],
  );
  if (!changes) return;
  if (db.value<number>('SELECT count(*) FROM confirmations WHERE member_id = ?', [viewer.memberId])! > mostInADay) {
    refuse({
      english: 'Sorry, you have entered too many new addresses and numbers today. Please try again tomorrow',
      hindi: 'माफ़ कीजिए, आप आज बहुत सारे नए पते और नंबर लिख चुके हैं। कृपया कल फिर कोशिश करें',
    });
  }
  const { company_name: company = '' } = readConfig(db);
  const link = `${community.address}/confirm/${secret}`;
  const text = {
    english: `Do you want to sign in to ${company} with ${userName} from now on? Please confirm it within a day: ${link}`,
    hindi: `क्या आप अब से ${userName} से ${company} में साइन इन करना चाहते हैं? कृपया एक दिन के अंदर पुष्टि करें: ${link}`,
  };
  outbox.mail(userName, wordsIn(text, viewer.language));
}

/** Who asks for a name, and with what that account opens until now. */
interface Confirmation {
  member_id: number;
  user_name: string;
  name: string;
  language: Language;
  email: string | null;
  phone: string | null;
}

/** None once the link was used, a day has passed, or the member has written something else. */
export function findConfirmation(db: Database, secret: string): Confirmation | undefined {
  return db.one<Confirmation>(
    `SELECT member_id, user_name, name, language, email, phone
    FROM confirmations JOIN members ON members.id = member_id JOIN identities USING (member_id)
    WHERE link_hash = ? AND expires_at > ? AND status = 'active' AND identities.id = member_id
      AND user_name IN (new_email, mobile_number)`,
    [hash(secret), Date.now()],
  );
}

/** From now on the name opens the account, in place of the former one of its kind. */
export function confirm(call: Pick<Call, 'db' | 'outbox'>, { member_id, user_name }: Confirmation): void {
  const { db } = call;
  db.run(`UPDATE members SET ${isNumber(user_name) ? 'phone = ?' : 'email = ?, new_email = NULL'} WHERE id = ?`, [
    user_name,
    member_id,
  ]);
  acceptInvitations(call, member_id);
  db.run('DELETE FROM confirmations WHERE user_name = ?', [user_name]);
}
