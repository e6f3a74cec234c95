import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { community } from './support/community.ts';
import { everyPage } from './support/every-page.ts';
import { askAs } from './support/phone.ts';
import { faultsOf } from './support/faults.ts';
import { closeAll, holdNavigation, openPage, watch } from './support/open-page.ts';
import { listenForEnglish } from './support/spoken.ts';

const app = community();
const names = [...readFileSync('src/pages/pages.ts', 'utf8').matchAll(/^ {2}(\w+): /gm)].map(([, name]) => name);

/** Four times eighty screens take a while, on a busy machine above all. */
const PATIENCE = 300_000;

// Some colours are the community's own; members who ask for more contrast get it. What passes by is cut on its way.
const asha = (options = {}) =>
  app.member('asha@example.org', { contrast: 'more', reducedMotion: 'reduce', ...options });

async function largeAndDark(): Promise<Page> {
  const phone = await asha({ colorScheme: 'dark', viewport: { width: 320, height: 640 } });
  await phone.addStyleTag({ content: 'html { font-size: 200% !important }' });
  return phone;
}

/** Newer Androids let the app reach behind clock and camera, and behind their three buttons. It isn't seen there, and takes no tap. */
async function behindBars(phone: Page): Promise<Page> {
  await phone.evaluate(() => {
    for (const [side, height] of [
      ['top', '40px'],
      ['bottom', '48px'],
    ]) {
      document.documentElement.style.setProperty(`--safe-area-inset-${side}`, height);
      const bar = document.body.appendChild(document.createElement('div'));
      bar.className = `phone-${side}`;
      Object.assign(bar.style, { position: 'fixed', left: 0, right: 0, zIndex: 1e6, background: '#000', height });
      bar.style.setProperty(side, '0');
    }
  });
  return phone;
}

/** Hindi has letters of its own: what the app says in English stands out. */
async function visitMaskedInHindi() {
  const phone = await asha();
  const englishTexts = listenForEnglish(phone);
  await phone.getByRole('article').first().waitFor();
  await phone.evaluate(async () => {
    const token = JSON.parse(localStorage.getItem('qltkn')!);
    const answer = await fetch('/user/toggle', { method: 'POST', headers: { token }, body: '{}' });
    localStorage.setItem('qltkn', JSON.stringify((await answer.json()).data.token));
    localStorage.setItem('language', '"hindi"');
  });
  await phone.reload();
  // These speak English to everybody.
  const isEnglish = () => phone.locator('page-notification-settings, page-identity-coice-popup').last().isVisible();
  return visitAll(phone, async () => [
    ...(await faultsOf(phone)),
    ...((await isEnglish()) ? [] : await englishTexts()),
  ]);
}

async function fromRightToLeft(): Promise<Page> {
  const phone = await asha();
  await phone.getByRole('article').first().waitFor();
  // The demo community has no Urdu texts; what counts here is which way the lines run.
  await phone.route('**/util/get/labels/urdu', async route =>
    route.fulfill({ response: await route.fetch({ url: `${app.url}/util/get/labels/english` }) }),
  );
  await phone.evaluate(() => localStorage.setItem('language', '"urdu"'));
  await phone.reload();
  return phone;
}

/** Lengthens whatever members can write: by markup, a word without an end, signs of several parts, the other direction. */
function writeHostileTexts(): void {
  const word = 'Donaudampfschifffahrtselektrizitätenhauptbetriebswerkbauunterbeamtengesellschaft';
  const text = ` <b><img src="https://outside.example/x.png" onerror="alert(1)"></b> ${word} 👩‍👩‍👧‍👦 \u202eשלום\u202c עולם`;
  const columns = {
    cards: ['title', 'description'],
    comments: ['description'],
    discover_results: ['title', 'excerpt'],
    identities: ['name', 'designation', 'attribute_2', 'attribute_3'],
    members: ['display_location', 'city'],
    messages: ['message'],
    poll_options: ['name'],
    zones: ['name', 'description'],
  };
  for (const [table, names] of Object.entries(columns))
    for (const name of names) app.db.run(`UPDATE ${table} SET ${name} = ${name} || ?`, [text]);
  const tag = `<b>שלום👩‍👩‍👧‍👦${word.toLowerCase()}`;
  app.db.run('UPDATE hashtags SET name = name || ?, folded = folded || ?', [tag, tag]);
}

/** Opens one screen after the other and says what is wrong with each. */
async function visitAll(phone: Page, look = faultsOf): Promise<Record<string, string[]>> {
  await phone.getByRole('article').first().waitFor();
  await holdNavigation(phone);
  const settled = watch(phone);
  const found: Record<string, string[]> = {};
  phone.on('request', request => {
    const url = request.url();
    if (!url.startsWith(app.url) && !/^(blob|data):/.test(url)) found[url] = ['Is asked for outside the community'];
  });

  const pages = await everyPage(await askAs(phone, app.url));
  expect(Object.keys(pages).sort(), 'pages in tests/support/every-page.ts').toEqual(names.sort());

  for (const [name, ways] of Object.entries(pages)) {
    for (const [index, way] of [ways].flat().entries()) {
      await openPage(phone, name, way);
      await settled();
      const faults = await look(phone);
      if (faults.length) found[`${name} ${index + 1}`] = faults;
      await closeAll(phone);
    }
  }
  return found;
}

test(
  'every page and popover holds: between the bars of a phone, large and dark, in Hindi under a mask',
  async () => {
    const found = await Promise.all([
      visitAll(await behindBars(await asha())),
      visitAll(await behindBars(await largeAndDark())),
      visitMaskedInHindi(),
    ]);
    expect(found).toEqual([{}, {}, {}]);
  },
  PATIENCE,
);

test(
  'every page and popover holds from right to left, with hostile texts everywhere',
  async () => {
    writeHostileTexts();
    expect(await visitAll(await fromRightToLeft())).toEqual({});
  },
  PATIENCE,
);
