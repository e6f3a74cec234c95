/**
 * A number as it is stored, from any form in which people write it: "98222 00002", "098222-00002", "+91-9822200002".
 * Without a country code it belongs to the community's own country. Undefined for what is no number.
 */
export function phoneNumber(typed: string): string | undefined {
  const own = /^(?:\+91)?0?(\d{10})$/.exec(withoutSigns(typed))?.[1];
  if (own) return `+91-${own}`;
  const [, country, rest = ''] = /^\s*\+(?!91-)(\d{1,4})-(.+)$/.exec(typed) ?? [];
  const abroad = withoutSigns(rest);
  return /^\d{4,14}$/.test(abroad) ? `+${country}-${abroad}` : undefined;
}

/** Of what was typed as a number, the characters that can stand in one. */
export function withoutWords(typed: string): string {
  return typed.replace(/[^\d\s()+.-]/g, '').trimStart();
}

/** What members sign in with is an e-mail address or a number. */
export function isNumber(userName: string): boolean {
  return !userName.includes('@');
}

function withoutSigns(number: string): string {
  return number.replace(/[\s().-]/g, '');
}
