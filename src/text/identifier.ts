// Each pattern reads a text in one way only: however long a name is, the answer comes at once.
const LOCAL = "a-z0-9!#$%&'+/=?^_`{|}~.-";
const EMAIL = new RegExp(`^[${LOCAL}]+@\\w+(?:[.-]\\w+)?(?:\\.\\w{2,4})+$`, 'i');
const EMAIL_OR_PHONE = [
  /^\(?\d{3}\)?[-. ]?\d{3}[-. ]?\d{4}$/,
  /^\(?\d{5}\)?[-. ]?\d{5}$/,
  // Capitals are known only from the second character of the name on.
  new RegExp(`^[${LOCAL}]+(?:\\w|[A-Z]\\w*(?:[.-]\\w+)*)@\\w+(?:[.-]\\w+)*\\.\\w{2,3}$`),
];

export function isEmail(identifier: string): boolean {
  return EMAIL.test(identifier);
}

/** Where members may sign in with a phone number too; the rule for addresses is a narrower one there. */
export function isEmailOrPhone(identifier: string): boolean {
  return EMAIL_OR_PHONE.some(pattern => pattern.test(identifier));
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
