/*
 * Checks that a hundred requests of one session, sent as member and mask in turn, don't hold up
 * another session's single request.
 */
import Fastify from 'fastify';
import { expect, test } from 'vitest';
import { Turns } from './turns.ts';

test('whoever asks for a hundred things at once lets the others come in between', async () => {
  const app = Fastify();
  new Turns().watch(app);
  const answered: unknown[] = [];
  app.get('/', async ({ headers }) => answered.push(headers.token));
  await app.ready();
  const ask = (token: string) => app.inject({ url: '/', headers: { token } });
  await Promise.all([
    ...Array.from({ length: 100 }, (_, n) => ask(n % 2 ? 'member.greedy' : 'mask.greedy')),
    ask('member.other'),
  ]);
  expect(answered).toHaveLength(101);
  // Each round answers one request per session, so position hardly depends on the greedy hundred.
  expect(answered.indexOf('member.other')).toBeLessThan(10);
  await app.close();
});
