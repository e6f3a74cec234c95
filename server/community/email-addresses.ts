/*
 * Brings typed e-mail addresses to one stored spelling, trimmed and in lower case, before isEmail
 * judges them; the list field drops duplicates after that, so capitals don't make a second
 * address.
 */
import { isEmail } from '../../src/text/identifier.ts';
import { list, text } from '../http/fields.ts';
import type { Field } from '../http/fields.ts';
import { refuse } from '../http/refusal.ts';

/** One address, as it is stored. */
export function readEmailAddress(typed: string): string {
  const address = typed.trim().toLowerCase();
  return isEmail(address)
    ? address
    : refuse({ english: 'Please enter a valid e-mail address', hindi: 'कृपया सही ईमेल पता लिखें' });
}

/** Several addresses, each once. */
export const emailAddresses: Field<string[]> = (value, name) => [
  ...new Set(list(text)(value, name).map(readEmailAddress)),
];
