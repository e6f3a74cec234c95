/*
 * Restarts a server on the same folder at later and later times and watches which uploads survive.
 * Tidying runs whenever the server begins to listen, so each restart is one pass: the first marks
 * what nothing shows, the second comes too early to remove it, the third removes it. Files are
 * sorted beforehand into shown and unused, then counted on the disk and asked for by address.
 */
import { mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { day, hour } from '../community/times.ts';
import { b64, openTestServer } from '../test-server.ts';

// Runs after a failure too, so the moved clock reaches no other test.
afterEach(() => vi.useRealTimers());

const png = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAQAAAC1HAwCAAAAC0lEQVR42mNkYAAAAAYAAjCB0C8AAAAASUVORK5CYII=';

test('a file goes once nothing has shown it for a day, and no file that anything shows', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'files-'));
  let server = await openTestServer({ folder });
  const asha = await server.signIn('asha');
  const send = async () => {
    const { data } = await asha.post('/util/upload/images', { image_data: [{ data: png }] });
    return data.uploaded_urls[0] as string;
  };
  const publish = async (url: string) => {
    await asha.post('/story/post/create', { title: b64('Look'), attachments: [{ type: 'image', url, name: '' }] });
    return (await asha.get('/me/feed')).data.stories[0].feed.id as string;
  };
  const shown: string[] = [];
  const unused: string[] = [];

  // Two cards may show the same picture.
  const shared = await send();
  await publish(shared);
  const [onCard, deleted] = [await send(), await send()];
  await publish(onCard);
  await asha.post(`/story/${await publish(shared)}/delete`);
  await asha.post(`/story/${await publish(deleted)}/delete`);
  const [formerFace, face] = [await send(), await send()];
  for (const profile_image of [formerFace, face]) await asha.post('/user/profile/image/update', { profile_image });
  const { data } = await asha.post('/zone/create', { name: b64('Files'), cover_image: await send() });
  const inChat = await send();
  const attachments = [{ type: 'image', url: inChat, name: '' }];
  await asha.post(`/zone/${data.zone.id}/send/message`, { message: b64('Here'), attachments });
  const late = await send();
  shown.push(shared, onCard, face, inChat, late);
  unused.push(deleted, formerFace, await send());
  // The server makes up no such name, so tidying must leave it. It is counted in all but stands in
  // neither list, like the cover of the zone.
  await writeFile(join(folder, 'uploads', 'README'), 'By the operator');

  const files = () => readdir(join(folder, 'uploads'));
  const all = (await files()).length;
  const restartAfter = async (time: number) => {
    await server.close();
    // From the second call on Date.now() is already the moved time, so the steps add up.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + time });
    server = await openTestServer({ folder });
  };
  await restartAfter(hour);
  // Marked at hour 1 and looked at again at hour 23, the files have been unused for 22 hours.
  await restartAfter(day - 2 * hour);
  expect(await files()).toHaveLength(all);
  // A card that took its time.
  await server.client(asha.token).post('/story/post/create', {
    title: b64('At last'),
    attachments: [{ type: 'image', url: server.url + new URL(late).pathname, name: '' }],
  });
  // Hour 26: what was marked 25 hours ago goes. The late picture had been marked as well, but its
  // card clears the mark before anything is deleted.
  await restartAfter(3 * hour);
  // Listening doesn't wait for the tidying, hence the polling.
  await expect.poll(files).toHaveLength(all - unused.length);
  const status = async (url: string) => (await fetch(server.url + new URL(url).pathname)).status;
  expect(await Promise.all(shown.map(status))).toEqual(shown.map(() => 200));
  expect(await Promise.all(unused.map(status))).toEqual(unused.map(() => 404));
  await server.close();
  await rm(folder, { recursive: true });
});
