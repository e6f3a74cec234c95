// Each pattern reads a text in one way only: however long a name is, the answer comes at once.
const EMAIL = /^[a-z0-9!#$%&'+/=?^_`{|}~.-]+@(?:[a-z0-9-]+\.)+[a-z]{2,}$/i;
const PHONE = [/^\(?\d{3}\)?[-. ]?\d{3}[-. ]?\d{4}$/, /^\(?\d{5}\)?[-. ]?\d{5}$/];

/** The one rule for e-mail addresses, of the server as well. */
export function isEmail(identifier: string): boolean {
  return EMAIL.test(identifier);
}

/** Where members may sign in with a phone number too. */
export function isEmailOrPhone(identifier: string): boolean {
  return isEmail(identifier) || PHONE.some(pattern => pattern.test(identifier));
}

/** Told from its first characters, while it is still being typed. */
export function looksLikePhone(identifier: string): boolean {
  return /^\(?\d-?\d[^@]*$/.test(identifier);
}

/** Numbers are often written with a zero in front, which doesn't belong behind a country code. */
export function withoutLeadingZero(identifier: string): string {
  return looksLikePhone(identifier) && identifier.lastIndexOf('0') === 0 ? identifier.slice(1) : identifier;
}

/** The identifier as the server knows the member by it. */
export function userName(identifier: string, phone: boolean): string {
  return phone ? `+91-${identifier.replace(/\D/g, '')}` : identifier.toLowerCase();
}
