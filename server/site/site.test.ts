/*
 * Asks one running server over HTTP for the mask pictures, pages and media that it serves beside
 * the app's own requests. The tests share that server and its data folder, opened once before them
 * and closed after them. The last test writes into the folder, so a test that needs the sample
 * terms has to come before it.
 */
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { openTestServer } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
beforeAll(async () => {
  server = await openTestServer();
});
afterAll(() => server.close());

const ask = async (path: string) => {
  const response = await fetch(server.url + path);
  return { status: response.status, type: response.headers.get('content-type'), text: await response.text() };
};

test('there are 84 masks, and no two look alike', async () => {
  const names = Array.from({ length: 84 }, (_, n) => String(n + 1).padStart(2, '0'));
  const pictures = await Promise.all(names.map(name => ask(`/masks/${name}.png`)));
  expect(new Set(pictures.map(picture => picture.text)).size).toBe(84);
  expect(new Set(pictures.map(picture => picture.type))).toEqual(new Set(['image/svg+xml']));
  // Both names have the two digits that the route asks for, so it is the range check that turns
  // them away.
  expect((await ask('/masks/85.png')).status).toBe(404);
  expect((await ask('/masks/00.png')).status).toBe(404);
});

// The %2F keeps fetch from resolving the two dots before the request leaves. An empty last column
// fits any answer, so those rows test status and type alone.
test.each([
  ['/site/card/?id=17&campaign=%3Cscript%3E', 200, 'text/html; charset=utf-8', 'shared a card'],
  ['/site/privacy', 200, 'text/html; charset=utf-8', 'Privacy'],
  ['/site/nowhere', 404, 'application/json; charset=utf-8', ''],
  ['/meet/17?pwd=x', 200, 'text/html; charset=utf-8', 'over'],
  ['/media/stream.m3u8', 200, 'application/vnd.apple.mpegurl', 'stream-0.m4s'],
  ['/media/..%2Fserve.ts', 404, 'application/json; charset=utf-8', ''],
])('%s answers %i', async (path, status, type, text) => {
  const answer = await ask(path);
  expect(answer).toMatchObject({ status, type });
  expect(answer.text).toContain(text);
  expect(answer.text).not.toContain('<script');
});

test('members read the terms that their community has written, as it saves them on any system', async () => {
  expect((await ask('/site/terms')).text).toContain('Be kind');
  // Trimming takes the byte order mark away, and the two CRLFs together count as one break, which
  // leaves two paragraphs. The file is read on each request, so the running server shows it at
  // once.
  await writeFile(
    join(server.dataDir, 'terms.txt'),
    "\ufeffWe don't leave litter.\r\n\r\nDogs < 2 m stay on the lead.\r\n",
  );
  const { text } = await ask('/site/terms');
  expect(text).toContain('<p>We don&#39;t leave litter.</p>\n<p>Dogs &#60; 2 m stay on the lead.</p>');
  expect(text).not.toContain('Be kind');
});
