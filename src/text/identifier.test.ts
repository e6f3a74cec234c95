import { describe, expect, it } from 'vitest';
import { isEmail, isEmailOrPhone, looksLikePhone, userName, withoutLeadingZero } from './identifier.ts';

describe('what a member signs in with', () => {
  it.each([
    // identifier, in a community of e-mail addresses, where phone numbers are welcome too
    ['asha@example.org', true, true],
    ['asha.kulkarni-2@mail.example.co.in', true, true],
    ['Asha@Example.org', true, false],
    ['ASha@example.org', true, false],
    ['aSha.K@example.org', true, true],
    ['a@example.org', true, false],
    ['asha@example.info', true, false],
    ['asha@example', false, false],
    ['asha example.org', false, false],
    ['asha@@example.org', false, false],
    ['', false, false],
    ['98765 43210', false, true],
    ['987-654-3210', false, true],
    ['(987) 654.3210', false, true],
    ['9876543210', false, true],
    ['987654321', false, false],
    ['919876543210', false, false],
    ['+91 9876543210', false, false],
  ])('%s', (identifier, asEmail, asEither) => {
    expect([isEmail(identifier), isEmailOrPhone(identifier)]).toEqual([asEmail, asEither]);
  });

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

  it('knows a phone number from its first digits', () => {
    const phones = ['98', '9-8', '98765 43', '(98765) 4'];
    expect([...phones, '9', '+91', 'a1', '98asha@example.org'].filter(looksLikePhone)).toEqual(phones);
  });

  it('sends numbers with their country code and addresses in lower case', () => {
    expect(['98765 43210', '(987) 654.3210'].map(number => userName(number, true))).toEqual([
      '+91-9876543210',
      '+91-9876543210',
    ]);
    expect(userName('Asha@Example.org', false)).toBe('asha@example.org');
  });
});
