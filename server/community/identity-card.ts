import type { Database } from '../data/database.ts';
import { refuse } from '../http/refusal.ts';
import { indexCardsOf } from './card-search.ts';

/** What a member writes on the card of one identity. What is left out stays. */
export interface IdentityCard {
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
  if (
    identityId > 0 &&
    card.mobile_number &&
    db.value('SELECT 1 FROM identities WHERE mobile_number = ? AND id > 0 AND id <> ?', [
      card.mobile_number,
      identityId,
    ])
  ) {
    refuse('Sorry, this number belongs to another member');
  }
  const formerName = db.value<string>('SELECT name FROM identities WHERE id = ?', [identityId]);
  db.update('identities', identityId, { ...card });
  if (card.name !== undefined && card.name !== formerName) indexCardsOf(db, identityId);
}

/** Ten digits are a number of the community's own country; "None" and "null" are no number. */
export function phoneNumber(typed: string): string {
  const number = typed.trim();
  if (/^(none|null|)$/i.test(number)) return '';
  return /^\d{10}$/.test(number) ? `+91-${number}` : number;
}

/** A date of birth as it is stored: a day without a zone. */
export function birthDate(sent: string): string {
  if (/^(null|)$/.test(sent)) return '';
  return /^\d{4}-\d\d-\d\d/.exec(sent)?.[0] ?? refuse('Please choose a valid date of birth');
}
