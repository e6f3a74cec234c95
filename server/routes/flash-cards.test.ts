/*
 * Starts a test server and checks which interactions the flash card list offers to different
 * members and app versions.
 */
import { expect, test } from 'vitest';
import { openTestServer } from '../test-server.ts';

test('birthdays are greeted on their day, updates offered to phones that lack them, newcomers left in peace', async () => {
  const server = await openTestServer();
  // Nobody knows when the other one was born.
  const [esther, other] = await Promise.all(['esther', 'member6'].map(server.signIn));
  const kinds = async (who: typeof other, app_version?: string) => {
    const { data } = await who.post('/flash_cards/list', { platform: 'ios', app_version });
    return data[0].cards.map((card: { interaction: string }) => card.interaction);
  };
  expect(await kinds(esther)).toContain('WISH');
  expect(await kinds(other)).not.toContain('WISH');
  // Versions compare by number: 5.10.0 counts as newer than 5.8.12, though as plain text it would
  // sort before it and be offered the update too.
  expect(await kinds(other, '5.10.0')).not.toContain('STORE');
  expect(await kinds(other, '5.8.12')).toContain('STORE');
  // One is enough on the first day.
  expect(await kinds(await server.join('new@example.org'))).toHaveLength(1);
  await server.close();
});
