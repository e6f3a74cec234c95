/*
 * Signs phones in at a community server, once with a code taken from what that server printed and
 * once with the phone's local storage used up.
 */
import { expect, test } from 'vitest';
import { community } from './support/community.ts';
import { trySigningIn } from './support/phone.ts';

const app = community();

test('who is no demo member needs the code that the server sends, and it works once', async () => {
  const address = 'ann@students.uni-leipzig.de';
  const sent = () => app.printed.findLast(line => line.includes(address))?.match(/\w{6}$/)?.[0] ?? 'none';
  let code = '';

  const phone = await app.open();
  await trySigningIn(phone, 'Ann@students.uni-leipzig.de', () => (code = sent()));
  await phone.getByText('Please choose your identity.').waitFor();

  // The first is the code that has just been used; the second lets a demo member in, as the next
  // test shows, but not this address.
  for (const wrong of [code, 'merrow']) {
    const other = await app.open();
    await trySigningIn(other, address, () => wrong);
    await expect.poll(() => other.getByRole('alertdialog').textContent()).toBe('Sorry, this code is not validOK');
  }
});

test('a phone whose storage is full lets the member in all the same', async () => {
  const phone = await app.open();
  await phone.evaluate(() => {
    // Entries shrink from 4,194,304 characters to one, so hardly any room is left; the error of
    // the full storage ends each inner loop.
    for (let size = 2 ** 22; size >= 1; size /= 2) {
      try {
        for (let n = 0; ; n++) localStorage.setItem(`${size} ${n}`, 'x'.repeat(size));
      } catch {
        // Then something smaller.
      }
    }
  });
  await trySigningIn(phone, 'asha@example.org', () => 'merrow');
  await phone.getByRole('article').first().waitFor();
});
