import { afterEach, expect, test } from 'vitest';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
afterEach(() => server.close());

const club = 'https://club.example';

/** Sends a document; answers with its address, and with that of its card's attachment. */
async function attach(member: Client, from: (address: string) => string = address => address) {
  const { download_url } = (await member.post('/util/upload_url/create', { content_type: '', file_type: 'file' })).data;
  const { pathname } = new URL(download_url);
  await fetch(server.url + pathname, { method: 'PUT', body: 'Minutes' });
  const attachments = [{ type: 'file', url: from(pathname), name: 'minutes.txt' }];
  expect(await member.post('/story/post/create', { title: b64('Minutes'), attachments })).toMatchObject({ status: 1 });
  const [{ feed }] = (await member.get('/me/feed')).data.stories;
  return [download_url, feed.attachments[0].url];
}

test.each([
  ['that passes on how it was asked', { 'x-forwarded-proto': 'https', 'x-forwarded-host': 'club.example' }, undefined],
  ['that passes on nothing', {}, club],
])('behind a proxy %s, files have addresses that members reach', async (_, headers, address) => {
  server = await openTestServer({ address });
  const asha = server.client((await server.signIn('asha')).token, headers);
  for (const url of await attach(asha, path => club + path)) expect(url).toMatch(/^https:\/\/club\.example\/uploads\//);

  // The app completes the pictures of masks with the address of its page.
  const avatar_image = `${club}/masks/12.png`;
  await asha.post('/user/membership/update', { avatar_image });
  const mask = server.client(asha.token.replace('member.', 'mask.'), headers);
  expect((await mask.get('/me/profile')).data.profile_image.url).toBe(avatar_image);
});

test('a community with an address of its own writes it into messages, and takes what comes by another', async () => {
  server = await openTestServer({ address: club });
  const asha = await server.signIn('asha');
  const [, url] = await attach(asha, path => server.url + path);
  expect(url).toContain(`${club}/uploads/`);
  await asha.post('/user/profile/update', { email: 'asha@new.example' });
  expect(server.printed.at(-1)).toContain(`${club}/confirm/`);
});
