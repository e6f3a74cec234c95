/*
 * Runs one long scenario on an iPhone against a community server when IPHONE is set; otherwise
 * nothing is started and the test is skipped. One signed-in session goes through the feed, a card,
 * a chat and the logout, so each step needs the page on which the one before has ended. While that
 * phone reads the chat, another member writes to it over plain HTTP.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { ChatListItem } from '../src/records/chats.ts';
import { toBase64 } from '../src/text/encode.ts';
import { startIphone } from './support/iphone.ts';
import { startCommunity } from './support/phone.ts';

const LAKE = 'The lake path is open';

let server: Awaited<ReturnType<typeof startCommunity>>;
let phone: Awaited<ReturnType<typeof startIphone>>;
beforeAll(async () => {
  if (process.env.IPHONE) [server, phone] = await Promise.all([startCommunity(() => undefined), startIphone()]);
});
afterAll(async () => {
  await phone?.close();
  await server?.close();
});

/**
 * The script is both the name of what is awaited and the condition itself, so it has to be a
 * single expression that can stand after `return`.
 */
const shows = (script: string) => phone.until(script, () => phone.run(`return ${script}`));
/**
 * Reads scrollTop after the script has run, so the result is the position the browser accepted. An
 * empty script just asks where the feed is.
 */
const inFeed = (script: string) =>
  phone.run<number>(
    `const feed = document.querySelector('page-timeline ion-content').shadowRoot.querySelector('.inner-scroll');
    ${script}; return feed.scrollTop`,
  );

const onIphone = test.skipIf(!process.env.IPHONE);

/** Runs in the page, with the messages of a chat and what scrolls them. */
const inChat = <T>(script: string, ...args: unknown[]) =>
  phone.run<T>(
    `const list = document.querySelector('page-messages .messages');
    const scroller = list.closest('ion-content').shadowRoot.querySelector('.inner-scroll');
    const rows = [...list.querySelectorAll('chat-bubble')];
    const find = text => rows.findLast(row => row.textContent.includes(text));
    ${script}`,
    ...args,
  );

onIphone('a member finds the main road, and back to where they were', { timeout: 120_000 }, async () => {
  await phone.signIn(server.url, 'asha@example.org');
  await shows(`document.querySelectorAll('card-item').length >= 10`);

  const place = await inFeed('feed.scrollTop = 2000');
  const isBack = async () => Math.abs((await inFeed('')) - place) <= 2;
  for (const [away, back] of [
    ['^PEOPLE', '^HOME'],
    ['^Notifications', '^Back$'],
  ] as const) {
    await phone.tap(away);
    await phone.tap(back);
    await phone.until('the place in the feed', isBack);
    // Having been in place once isn't enough: a late layout could still move the feed, so it is
    // measured again 30 frames later.
    await phone.frames(30);
    expect(await isBack(), `the place after ${away}`).toBe(true);
  }
  await inFeed('feed.scrollTop = 0');

  await phone.tap('^Like', LAKE);
  await shows(`document.querySelector('[aria-label^=Like][aria-pressed=true]')`);
  await phone.tap('^Comments', LAKE);
  await phone.type('^Comment here', 'From an iPhone');
  await phone.tap('^Send');
  await shows(`document.body.innerText.includes('From an iPhone')`);
  await phone.tap('^Back$');

  await readChat();
  await phone.tap('^Back$');
  // Twice on the same arrow would be a double tap.
  await shows(`!document.querySelector('page-messages')`);
  await phone.tap('^Back$');

  await phone.tap('^Menu');
  await phone.tap('^Logout');
  await shows(`document.querySelector('page-onboarding-01')`);
});

/** Up to its very first message and down again, while somebody goes on writing. */
async function readChat(): Promise<void> {
  // Every request shares this object, so filling in the token after the login is enough to sign
  // the later ones.
  const meera = { 'content-type': 'application/json', token: '' };
  const ask = async (path: string, body?: object) => {
    const sent = { method: body ? 'POST' : 'GET', headers: meera, body: body && JSON.stringify(body) };
    return (await (await fetch(server.url + path, sent)).json()).data;
  };
  meera.token = (await ask('/user/login', { user_name: 'meera@example.org', code: 'merrow' })).token;
  const chats: ChatListItem[] = await ask('/chat/new/list');
  const { id } = chats.find(({ chat }) => chat.name === 'Asha Menon')!.chat;

  await phone.tap('^Chats');
  // The `[^]*` also spans line breaks between the name and the message.
  await phone.tap('^Meera Nair[^]*Your cup');
  await phone.until('the newest message', () => inChat(`return find('Your cup is waiting')`));
  // Zero is the newest end here; older messages lie at negative positions, which is why the next
  // step scrolls to minus the whole height.
  expect(await inChat('return scroller.scrollTop')).toBe(0);
  await phone.until('the first message', () =>
    inChat(`scroller.scrollTop = -scroller.scrollHeight; return find('Are you still in the office?')`),
  );

  for (const round of [1, 2, 3]) {
    await inChat('scroller.scrollTop += 900');
    // What hasn't been seen yet gets its size as it appears.
    await phone.frames(30);
    const read = await inChat<string>(`return rows.find(row => row.getBoundingClientRect().top > 300).textContent`);
    // Looks the row up anew by its text, so it is found even if its element has been replaced.
    const place = () => inChat<number>(`return find(arguments[0]).getBoundingClientRect().top`, read);
    const before = await place();
    await ask(`/chat/${id}/send/message`, { message: toBase64(`Message ${round}`), attachments: [] });
    await phone.until('the message', () => inChat(`return find('Message ${round}')`));
    await phone.frames(30);
    // The row being read must stay put: from 412 to 413.5 passes, from 412 to 414 doesn't.
    expect(Math.abs((await place()) - before), read).toBeLessThan(2);
  }
}
