import type { Database } from '../data/database.ts';
import { refuse, wordsIn } from '../http/refusal.ts';
import type { Call } from '../http/route.ts';
import { People } from './people.ts';
import { readConfig } from './settings.ts';
import { day } from './times.ts';

const mostInADay = 200;

/** Who has only signed in and never filled in the card is invited like a stranger. */
export function memberWithAddress(db: Database, email: string): number | undefined {
  return db.value<number>('SELECT id FROM members WHERE email = ? AND is_profile_complete = 1', [email]);
}

/**
 * Invites addresses of nobody; returns how many get a message. One a day for an address, whoever asks: the rest would be
 * a nuisance in the name of the community. Nothing in it opens an account, since a message may be passed on.
 */
export function mailInvitations(
  { db, viewer, outbox, community }: Pick<Call, 'db' | 'viewer' | 'outbox' | 'community'>,
  addresses: string[],
  zone = '',
): number {
  const now = Date.now();
  db.run('DELETE FROM invitation_mails WHERE sent_at <= ? OR sent_at > ?', [now - day, now]);
  const reached = addresses.filter(
    address =>
      db.run('INSERT OR IGNORE INTO invitation_mails VALUES (?, ?, ?)', [address, viewer.memberId, now]).changes,
  );
  if (db.value<number>('SELECT count(*) FROM invitation_mails WHERE member_id = ?', [viewer.memberId])! > mostInADay) {
    refuse({
      english: `Sorry, you can invite at most ${mostInADay} people a day`,
      hindi: `माफ़ कीजिए, आप एक दिन में ${mostInADay} लोगों को ही बुला सकते हैं`,
    });
  }
  const { company_name = '', share_message = '' } = readConfig(db);
  // Few may invite into a zone, which knows them by their own names: neither name is said where a mask does.
  const name =
    zone && viewer.masked
      ? wordsIn({ english: 'A member', hindi: 'एक सदस्य' }, viewer.language)
      : new People(db, viewer).nameOf(viewer.identityId);
  const text = wordsIn(
    {
      english: `${name} invites you to ${zone && `the zone "${zone}" in `}${company_name}. Open ${community.address} and sign in with this e-mail address: a code will come to you.`,
      hindi: `${name} ने आपको ${company_name} ${zone && `के ज़ोन "${zone}" `}में बुलाया है। ${community.address} खोलें और इसी ईमेल पते से साइन इन करें: कोड आपको भेज दिया जाएगा।`,
    },
    viewer.language,
  );
  for (const address of reached) outbox.mail(address, `${text} ${share_message}`.trim());
  return reached.length;
}
