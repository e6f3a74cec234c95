/*
 * Sets out what counts as an e-mail address or phone number at sign-in, and the form in which
 * either is sent. The validators are called side by side, so that each sample shows whether it
 * passes as an address, as a phone number only, or not at all.
 */
import { describe, expect, it } from 'vitest';
import { isEmail, isEmailOrPhone, looksLikePhone, userName, withoutLeadingZero } from './identifier.ts';

describe('what a member signs in with', () => {
  it.each([
    'asha@example.org',
    'Asha@Example.org',
    'ASHA@EXAMPLE.ORG',
    'a@example.org',
    'ann@students.uni-leipzig.de',
    'ann@my-own-firm.de',
    'ann@leeds.online',
    'ann@mail.example.co.in',
    'ann@7-days.example',
    "o'neil+news_2.b-c=d@example.photography",
  ])('%s is an e-mail address', typed => expect([isEmail(typed), isEmailOrPhone(typed)]).toEqual([true, true]));

  // Nine digits are too few, and a number typed with its country code is refused too. An
  // underscore is allowed before the @ but not in the domain.
  it.each([
    '',
    'asha',
    'asha@example',
    'asha example.org',
    'asha@@example.org',
    'asha@ben@example.org',
    'asha@.org',
    'asha@example..org',
    'asha@example.org.',
    'asha@example.o',
    'asha@example.4u',
    'asha@exam_ple.org',
    'asha @example.org',
    'asha@example.org, ben@example.org',
    '<asha@example.org>',
    '987654321',
    '919876543210',
    '+91 9876543210',
  ])('"%s" is nothing to sign in with', typed =>
    expect([isEmail(typed), isEmailOrPhone(typed)]).toEqual([false, false]),
  );

  // Blanks, hyphens, dots and brackets don't count; ten digits must remain.
  it.each(['98765 43210', '987-654-3210', '(987) 654.3210', '9876543210'])('%s is a phone number', typed =>
    expect([isEmail(typed), isEmailOrPhone(typed)]).toEqual([false, true]),
  );

  // A pattern that backtracks over these long runs would take far more than the second allowed.
  it.each(['a'.repeat(50_000), `a@${'b'.repeat(50_000)}`, `a@${'b.c-'.repeat(20_000)}!`, `aa${'B.'.repeat(20_000)}`])(
    'answers at once, however long the name is',
    name => {
      const start = performance.now();
      expect(isEmail(name) || isEmailOrPhone(name)).toBe(false);
      expect(performance.now() - start).toBeLessThan(1000);
    },
  );

  it.each([
    ['09', '9'],
    ['09876543211', '9876543211'],
    ['09876543210', '09876543210'],
    ['0', '0'],
    ['0asha@example.org', '0asha@example.org'],
  ])('takes the zero off %s', (typed, kept) => expect(withoutLeadingZero(typed)).toBe(kept));

  // Two digits are enough and one is not; a letter after the digits rules a phone number out.
  it('knows a phone number from its first digits', () => {
    const phones = ['98', '9-8', '98765 43', '(98765) 4'];
    expect([...phones, '9', '+91', 'a1', '98asha@example.org'].filter(looksLikePhone)).toEqual(phones);
  });

  // The flag tells `userName` which kind it gets: true adds the country code and drops the
  // separators, false lowers the case.
  it('sends numbers with their country code and addresses in lower case', () => {
    expect(['98765 43210', '(987) 654.3210'].map(number => userName(number, true))).toEqual([
      '+91-9876543210',
      '+91-9876543210',
    ]);
    expect(userName('Asha@Example.org', false)).toBe('asha@example.org');
  });
});
