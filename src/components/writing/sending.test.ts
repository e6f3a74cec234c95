/*
 * Runs Sending against a fake server to check that texts arrive in order, once each, and under the
 * sender who wrote them. A post shows an entry without an id, then calls send, whose promise stays
 * open until the test calls server.answer. So a test posts, awaits nextTurn and only then answers.
 * After a lost answer Sending calls read, which returns server.texts or fails while isAway is set.
 */
import { signal } from '@angular/core';
import { expect, it } from 'vitest';
import { Failure, SessionOver } from '../../providers/api/failure';
import type { SentText } from '../../providers/api/card-api';
import { changeSender } from '../../providers/on-its-way';
import type { Entry } from './entries';
import { isSameText, Sending } from './sending';

interface Said {
  id: string;
  text: string;
}

/**
 * A timer fires after the promise callbacks already queued, so by then a post whose turn has come
 * has called send.
 */
const nextTurn = () => new Promise(resolve => setTimeout(resolve));
/**
 * Without a second argument it counts as no answer rather than a refusal, so Sending looks for the
 * text before giving up.
 */
const lost = new Failure('');

/** A conversation of the member alone, on a server that answers and fails when the test says so. */
function conversation(...stored: string[]) {
  const server = {
    texts: stored.map((text, index): Said => ({ id: `${index}`, text })),
    isAway: false,
    requests: [] as string[],
    ids: [] as (string | undefined)[],
    answer: (_result: Failure | 'stored') => {},
    hearRead: () => {},
  };
  const entries = signal<Entry<Said>[]>(server.texts);
  const sending = new Sending();
  const post = (text: string) =>
    sending.post<Said, SentText>(
      { text },
      { id: '', text },
      {
        known: () => entries().map(({ id }) => id),
        change: change => entries.update(change),
        send: ({ text, request_id }) => {
          server.requests.push(text);
          server.ids.push(request_id);
          return new Promise((resolve, reject) => {
            server.answer = result => {
              if (result instanceof Failure) return reject(result);
              const said = { id: `${server.texts.length}`, text };
              server.texts = [...server.texts, said];
              resolve(said);
            };
          });
        },
        read: async () => {
          server.hearRead();
          if (server.isAway) throw lost;
          return server.texts;
        },
        // With no time to persist, an attempt that fails and finds nothing ends the post at once
        // instead of retrying after a second.
        isSame: (said, sent) => isSameText(said.text, [], sent),
        persists: 0,
      },
    );
  const shown = () => entries().map(({ id, text }) => (id ? text : `(${text})`));
  return { server, post, shown };
}

/** The server has the text, but nobody hears of it. */
function loseAnswer(server: ReturnType<typeof conversation>['server'], text: string): void {
  server.texts = [...server.texts, { id: `${server.texts.length}`, text }];
  server.answer(lost);
}

it('texts go out in their order, each standing there from the start', async () => {
  const { server, post, shown } = conversation('Hello');
  const both = [post('a'), post('b')];
  await nextTurn();
  expect([shown(), server.requests]).toEqual([['Hello', '(a)', '(b)'], ['a']]);
  server.answer('stored');
  await nextTurn();
  expect([shown(), server.requests]).toEqual([
    ['Hello', 'a', '(b)'],
    ['a', 'b'],
  ]);
  server.answer(new Failure('Not today', 0));
  await expect(both[1]).rejects.toThrow('Not today');
  expect(shown()).toEqual(['Hello', 'a']);
});

it('a text whose answer got lost counts as sent when it is there, but not because of an older one', async () => {
  const { server, post, shown } = conversation('Yes');
  const first = post('Yes');
  await nextTurn();
  // The stored Yes has id 0, which was known before the post, so it isn't taken for the arrival of
  // this one.
  server.answer(lost);
  await expect(first).rejects.toBe(lost);
  expect(shown()).toEqual(['Yes']);

  const second = post('Yes');
  await nextTurn();
  // The same words after a lost answer keep their request id, by which a server can tell that it
  // has them already.
  expect(new Set(server.ids).size).toBe(1);
  // The new entry has id 1 and differs only by a trailing blank, which isSameText ignores, so it
  // is found.
  loseAnswer(server, 'Yes ');
  await second;
  expect(shown()).toEqual(['Yes', 'Yes ']);
});

it('while nobody can tell, all texts go back, and sent again they are looked for first', async () => {
  const { server, post, shown } = conversation();
  const both = [post('a'), post('b')];
  await nextTurn();
  server.isAway = true;
  loseAnswer(server, 'a');
  // b was never sent: it waits behind a and fails with the very same error.
  for (const text of both) await expect(text).rejects.toBe(lost);
  expect(shown()).toEqual([]);

  // Here the search itself fails, and its error ends the post before a is sent again.
  await expect(post('a')).rejects.toBe(lost);
  server.isAway = false;
  await post('a');
  expect([shown(), server.requests]).toEqual([['a'], ['a']]);

  // Said once more, it is another text.
  const again = post('a');
  await nextTurn();
  server.answer('stored');
  await again;
  expect(shown()).toEqual(['a', 'a']);
  expect(new Set(server.ids).size).toBe(2);
});

it('what waits while the mask goes on, or the member leaves, never goes out as somebody else', async () => {
  const { server, post, shown } = conversation();
  const both = [post('a'), post('b')];
  await nextTurn();
  // a is already with the server and its answer still counts; b is checked when its turn comes,
  // just before send.
  changeSender(true);
  server.answer('stored');
  await expect(both[1]).rejects.toThrow('other_identity');
  expect([shown(), server.requests]).toEqual([['a'], ['a']]);

  // Nor what had got lost, while the server is asked for it.
  const lostOne = post('c');
  await nextTurn();
  server.answer(lost);
  await expect(lostOne).rejects.toBe(lost);
  // The sender changes during the search for c, so the check after it has to stop the second send.
  server.hearRead = () => changeSender(true);
  await expect(post('c')).rejects.toThrow('other_identity');
  expect(server.requests).toEqual(['a', 'c']);

  // Nor as the member who signs in next.
  server.hearRead = () => changeSender(false);
  await expect(post('c')).rejects.toBeInstanceOf(SessionOver);
  expect(server.requests).toEqual(['a', 'c']);
});
