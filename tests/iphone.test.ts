import { afterAll, beforeAll, expect, test } from 'vitest';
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

const shows = (script: string) => phone.until(script, () => phone.run(`return ${script}`));
const inFeed = (script: string) =>
  phone.run<number>(
    `const feed = document.querySelector('page-timeline ion-content').shadowRoot.querySelector('.inner-scroll');
    ${script}; return feed.scrollTop`,
  );

const onIphone = test.skipIf(!process.env.IPHONE);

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

  await phone.tap('^Menu');
  await phone.tap('^Logout');
  await shows(`document.querySelector('page-onboarding-01')`);
});
