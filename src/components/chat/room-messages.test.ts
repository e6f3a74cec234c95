/*
 * Runs `RoomMessages` against a small server in memory that can be slow, lose answers or fail.
 * `chat` builds both and hands out helpers: `write` stores a message as if somebody had sent it,
 * `post` sends one through the room, and `texts` reads what is shown. The first tests follow
 * single cases; the last one mixes all of it at random and compares the list with the server at
 * the end. Time is faked, so waiting ends only when a test moves the clock.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Failure } from '../../providers/api/failure';
import type { ChatApi } from '../../providers/api/chat-api';
import { changeSender } from '../../providers/on-its-way';
import type { ChatMessage, SentChatMessage } from '../../records/chats';
import { TextBox } from '../writing/text-box';
import { RoomMessages } from './room-messages';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A chat on a server of its own, which answers after `delay()` turns and fails as `trouble()` says. */
function chat(stored: number, { delay = (): number => 0, trouble = (): 'lost' | 'unheard' | '' => '' } = {}) {
  const server: ChatMessage[] = [];
  // Ids and times both grow with the length of the list, one minute per message, so the order of
  // the server is also that of time. The cut takes the `Z` off the end.
  const write = (message: string, from = 'ravi') => {
    const id = String(server.length + 1);
    const sent_at = new Date(Date.UTC(2026, 0, 1, 0, server.length)).toISOString().slice(0, -1);
    const person = { id: from, name: from, profile_image: null };
    const record = { id, message, sent_at, from: person, attachments: [], link_preview: null, in_reply_to: null };
    server.push({ ...record, deleted_at: null });
    return server.at(-1)!;
  };
  for (let n = 1; n <= stored; n++) write(`${n}`);

  const pages: number[] = [];
  // Keeps the record of each request: a text sent again under the same `request_id` is answered
  // with it and not stored twice.
  const known = new Map<string, ChatMessage>();
  // Without a delay no timer is set, so tests with the default need not move the clock for it.
  const travel = async () => {
    const time = delay();
    if (time) await new Promise(resolve => setTimeout(resolve, time));
  };
  const api = {
    async messages(_room: unknown, page: number) {
      await travel();
      pages.push(page);
      if (trouble()) throw new Failure('');
      // Pages count from the newest: of 45 messages, page 3 holds 5 down to 1. The answer is fixed
      // before it travels back, so it may be out of date on arrival.
      const answer = [...server].reverse().slice((page - 1) * 20, page * 20);
      await travel();
      return answer;
    },
    async send(_room: unknown, { message, request_id }: SentChatMessage) {
      await travel();
      const kind = trouble();
      // An unheard text fails before it is stored, a lost one after; the sender gets the same
      // error for both.
      if (kind === 'unheard') throw new Failure('');
      const record = known.get(request_id) ?? write(message, 'me');
      known.set(request_id, record);
      await travel();
      if (kind === 'lost') throw new Failure('');
      return record;
    },
    async remove(_room: unknown, ids: string[]) {
      await travel();
      if (ids.includes('1')) throw new Failure('Not yours', 0);
      return 'Deleted';
    },
    list: async () => [],
  };
  const room = new RoomMessages({
    room: { kind: 'chat', id: '1' },
    api: api as unknown as ChatApi,
    box: new TextBox(),
    isMine: ({ from }) => from.id === 'me',
  });
  room.isOpen = true;
  const rows = () => room.groups().flatMap(group => group.rows);
  const post = (text: string) => {
    // Borrows a well-formed record from `write` and takes it off the server again, so that only
    // `send` can store the text.
    const shown = { ...write(text, 'me'), id: '' };
    server.pop();
    return room.post({ text }, shown);
  };
  return { server, write, pages, room, rows, post, texts: () => rows().map(({ message }) => message.message) };
}

// The first look shows 26 to 45. After 7 new ones page 2 holds 13 to 32, of which 13 to 25 are
// added; the next look joins the new ones, and page 3 brings the last 12. That makes four
// requests.
it('goes back to the very first message, though new ones move the pages', async () => {
  const { room, write, texts, pages } = chat(45);
  await room.latest();
  expect(texts()).toHaveLength(20);
  for (let n = 1; n <= 7; n++) write(`new ${n}`);
  await room.next();
  await room.latest();
  while (!room.emptyPage()) await room.next();
  expect(texts()).toEqual([
    ...Array.from({ length: 45 }, (_, n) => `${n + 1}`),
    ...Array.from({ length: 7 }, (_, n) => `new ${n + 1}`),
  ]);
  expect(pages.length).toBeLessThan(7);
});

// The first look knows 11 to 30. With 35 missed, page 2 reaches back to 26 and joins them: 11 to
// 65 are 55. With 150 missed, five pages end at 81 without meeting them, so the list begins anew
// with 100.
it.each([
  { missed: 35, shown: 55 },
  { missed: 150, shown: 100 },
])('after $missed missed messages, $shown stand there without a gap', async ({ missed, shown }) => {
  const { room, write, server, rows } = chat(30);
  await room.latest();
  for (let n = 1; n <= missed; n++) write(`new ${n}`);
  await room.latest();
  expect(rows().map(({ message }) => message)).toEqual(server.slice(-shown));
});

it('reads nothing while nobody looks, and catches up afterwards', async () => {
  const { room, write, pages, texts } = chat(3);
  await room.latest();
  room.isOpen = false;
  write('unseen');
  await room.latest();
  expect([pages.length, texts()]).toEqual([1, ['1', '2', '3']]);
  room.isOpen = true;
  await room.latest();
  expect(texts()).toEqual(['1', '2', '3', 'unseen']);
});

it('takes messages back that the server refuses to delete', async () => {
  const { room, texts, rows } = chat(3);
  await room.latest();
  const refused = room.remove(['1']);
  // Checked before the answer is awaited: the text disappears at once and returns with the
  // refusal.
  expect(texts()).toEqual(['', '2', '3']);
  await expect(refused).rejects.toThrow('Not yours');
  expect(texts()).toEqual(['1', '2', '3']);
  expect(await room.remove(['2'])).toBe('Deleted');
  expect(rows().map(({ message }) => !!message.deleted_at)).toEqual([false, true, false]);
});

it('sends nothing under the mask that was put on while the message was being drawn', async () => {
  const { server, post, texts } = chat(1);
  // The expectation is attached before the clock moves, so the rejection is handled when it comes.
  // The message '1' was not read before; the look that `post` takes at its end brings it.
  const refused = expect(post('Says Asha')).rejects.toThrow('other_identity');
  await vi.advanceTimersByTimeAsync(0);
  changeSender(true);
  await vi.advanceTimersByTimeAsync(1000);
  await refused;
  expect([server.length, texts()]).toEqual([1, ['1']]);
});

// The 40 messages first shown form groups -2 to 1. The new one starts group 2, and older ones give
// group -2 another message above it, so it alone is rebuilt.
it('keeps groups as they are that nothing has changed in', async () => {
  const { room, write } = chat(70);
  await room.latest();
  await room.next();
  const before = room.groups();
  write('new');
  await room.latest();
  await room.next();
  const after = new Map(room.groups().map(group => [group.number, group]));
  // Above the first one, others have come.
  expect(before.filter(group => after.get(group.number) === group)).toEqual(before.slice(1));
});

/** The same numbers each time, between 0 and 1. */
function dice(seed: number): () => number {
  return () => {
    // The product stays below 2 ** 53 and is therefore exact. A seed of 0 would remain 0, so seeds
    // start at 1.
    seed = (seed * 48_271) % 2_147_483_647;
    return seed / 2_147_483_647;
  };
}

it('on any line, every text arrives once or goes back, in the order of the server', async () => {
  for (let seed = 1; seed <= 200; seed++) {
    const roll = dice(seed);
    let line: 'bad' | 'dead' | 'good' = 'bad';
    const { room, server, write, post, rows, texts } = chat(Math.floor(roll() * 60), {
      delay: () => (line === 'good' ? 0 : roll() * 400),
      // On a bad line about one request in five fails, half of them lost and half unheard; on a
      // dead one all do.
      trouble: () => (line === 'good' || (line === 'bad' && roll() > 0.2) ? '' : roll() > 0.5 ? 'lost' : 'unheard'),
    });
    const sent: string[] = [];
    const returned = new Set<string>();
    for (let step = 0; step < 25; step++) {
      const what = roll();
      const text = `own ${step}`;
      const isQuiet = rows().every(({ message }) => message.id);
      // More than a page at once, and only while no shown message is on its way.
      if (what < 0.05 && isQuiet) for (let n = 0; n < 30; n++) write(`one of many ${step}, ${n}`);
      else if (what < 0.3) write(`other ${step}`);
      else if (what < 0.5) void room.next().catch(() => undefined);
      else if (what < 0.75) void room.latest();
      else {
        sent.push(text);
        void post(text).catch(() => returned.add(text));
      }
      // A way takes up to 400 ms, so steps often overlap with requests still travelling.
      if (roll() < 0.6) await vi.advanceTimersByTimeAsync(200);
      const shown = texts();
      // Every text written here is different, so a repeated one means a message shown twice.
      expect(new Set(shown).size, `seed ${seed}, step ${step}`).toBe(shown.length);
    }
    const dies = roll() < 0.3;
    if (dies) {
      line = 'dead';
      await vi.advanceTimersByTimeAsync(100_000);
    }
    line = 'good';
    await vi.advanceTimersByTimeAsync(10_000);
    await room.latest();
    while (!room.emptyPage()) await room.next();
    const ids = rows().map(({ message: { id } }) => id);
    expect(ids, `seed ${seed}`).toEqual(server.map(({ id }) => id));
    const arrived = server.filter(({ from }) => from.id === 'me').map(({ message }) => message);
    // A text stored twice or out of turn would make the two lists differ.
    expect(arrived, `seed ${seed}`).toEqual(sent.filter(text => arrived.includes(text)));
    expect(sent.filter(text => !arrived.includes(text) && !returned.has(text))).toEqual([]);
    // Unless the line was dead for long, no text may go back to its box.
    if (!dies) expect([...returned]).toEqual([]);
  }
});
