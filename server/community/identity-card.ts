import { isBlank } from '../../src/text/blank.ts';
import { phoneNumber, withoutWords } from '../../src/text/phone-numbers.ts';
import type { Database } from '../data/database.ts';
import { refuse } from '../http/refusal.ts';
import { uploadsPath } from '../uploads/pictures.ts';
import { indexCardsOf } from './card-search.ts';
import { renewMask } from './new-member.ts';
import { day, isDay } from './times.ts';

/** What a member writes on the card of one identity. What is left out stays. */
interface IdentityCard {
  name?: string;
  image?: string | null;
  designation?: string;
  mobile_number?: string;
  attribute_1?: string;
  attribute_2?: string;
  attribute_3?: string;
  attribute_4?: string;
  attribute_5?: string;
  attribute_6?: string;
  attribute_7?: string;
}

export function saveIdentity(db: Database, identityId: number, card: IdentityCard): void {
  const former = db.one<{ name: string; image: string | null }>('SELECT name, image FROM identities WHERE id = ?', [
    identityId,
  ]);
  if (identityId < 0 && card.image?.startsWith(uploadsPath) && card.image !== former?.image) {
    refuse({
      english: 'Please choose one of the mask pictures. A photo would show who you are',
      hindi: 'कृपया मास्क के चित्रों में से एक चुनें। फ़ोटो से पता चल जाएगा कि आप कौन हैं',
    });
  }
  const name = card.name && (isBlank(card.name) ? '' : card.name.trim());
  if (name === '' && former?.name) refuse({ english: 'Please enter a name', hindi: 'कृपया नाम लिखें' });
  db.update('identities', identityId, { ...card, name });
  if (identityId < 0 && Object.values(card).some(written => written !== undefined)) renewMask(db, -identityId);
  if (name !== undefined && name !== former?.name) indexCardsOf(db, identityId, former?.name ?? '');
}

/** A number as it is stored on a card, for others to read. One with a digit too few stays as it was typed. */
export function writtenNumber(typed: string): string {
  const written = typed.trim();
  if (/^(none|null|)$/i.test(written)) return '';
  const isText = withoutWords(written) !== written || !/\d/.test(written);
  if (isText) refuse({ english: 'Please enter a valid phone number', hindi: 'कृपया सही फ़ोन नंबर लिखें' });
  return phoneNumber(written) ?? written;
}

/** A date of birth as it is stored: a day without a zone. */
export function birthDate(sent: string): string {
  if (/^(null|)$/.test(sent)) return '';
  const date = sent.slice(0, 10);
  // East of here it may be tomorrow already.
  const isPast = Date.parse(date) < Date.now() + day;
  return isDay(date) && isPast
    ? date
    : refuse({ english: 'Please choose a valid date of birth', hindi: 'कृपया सही जन्मतिथि चुनें' });
}
