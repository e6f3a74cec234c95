/*
 * Sends files to a running server by each way it offers: signed addresses, pictures inside a
 * request, and the cloud file store with its own client. The tests share one server and one
 * uploads folder, so they compare the folder with what it held before instead of expecting it
 * empty. Pictures are built by hand from just the bytes that tell type and size. Where hours have
 * to pass, Date alone is moved, so that sockets and polling go on in real time, and it must be set
 * back for the next test.
 */
import { once } from 'node:events';
import { readdir } from 'node:fs/promises';
import { request } from 'node:http';
import { connect } from 'node:net';
import { join } from 'node:path';
import { deleteApp, initializeApp } from 'firebase/app';
import { connectStorageEmulator, getDownloadURL, getStorage, ref, uploadBytesResumable } from 'firebase/storage';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import type { Community } from '../community.ts';
import { b64, openTestServer } from '../test-server.ts';
import { refuseWithoutRoom } from './limits.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
beforeAll(async () => {
  server = await openTestServer();
});
afterAll(() => server.close());

/** The beginning of a picture, as far as it says how large it is. */
const picture = {
  // Signature, length and IHDR take 16 bytes, so the width lies at 16 and the height at 20, and
  // the picture ends at 24.
  png: (width: number, height: number) => bytes('\x89PNG\r\n\x1a\n\0\0\0\rIHDR', u32(width), u32(height)),
  // Behind a description and a colour table.
  jpeg: (width: number, height: number) =>
    bytes('\xff\xd8\xff\xe1\0\x08\xff\xc0Exif\xff\xff\xe2\0\x03.\xff\xc2\0\x11\x08', u16(height), u16(width)),
  // No flag announces a colour table, so the frame follows at once, at 13. It measures 0 x 0,
  // which leaves the size of the picture itself to count.
  gif: (width: number, height: number) => bytes('GIF89a', le(u16(width)), le(u16(height)), '\0\0\0,', u32(0), u32(0)),
  // Its first frame alone is so large.
  'gif of 1 x 1': (width: number, height: number) =>
    bytes('GIF89a\x01\0\x01\0\x80\0\0......!\xf9\x04....\0,', u32(0), le(u16(width)), le(u16(height))),
  // Sixteen bytes of names and ten of filling put the width at 26 and the height at 28.
  webp: (width: number, height: number) => bytes('RIFF....WEBPVP8 ..........', le(u16(width)), le(u16(height))),
  'webp without losses': (width: number, height: number) =>
    bytes('RIFF....WEBPVP8L....\x2f', le(u32((height - 1) * 2 ** 14 + width - 1))),
  'webp with more': (width: number, height: number) =>
    bytes('RIFF....WEBPVP8X........', le(u32(width - 1)).subarray(0, 3), le(u32(height - 1)).subarray(0, 3)),
};
/**
 * The functions in picture use these helpers before they stand here, which works because none of
 * them is called until later.
 */
const u16 = (number: number) => Buffer.from([number >> 8, number & 255]);
const u32 = (number: number) => Buffer.concat([u16(number >> 16), u16(number & 0xffff)]);
/**
 * Copied first, because reverse changes the buffer it is called on. The bytes 13 88 for 5000
 * become 88 13.
 */
const le = (number: Buffer) => Buffer.from(number).reverse();
/**
 * As latin1 each character is one byte; in UTF-8 a '\x89' would become two and shift all that
 * follows.
 */
const bytes = (...parts: (string | Buffer)[]) =>
  Buffer.concat(parts.map(part => (typeof part === 'string' ? Buffer.from(part, 'latin1') : part)));
/**
 * Twenty-four bytes pass for a picture, since the server reads no further than the size.
 */
const png = picture.png(4, 3);

/**
 * Asks without signing in, so the file counts as a stranger's, and the disk needs 3 GB free for
 * these tests to pass.
 */
async function place(body: object) {
  const answer = await server.client().post('/util/upload_url/create', body);
  return answer.data as { upload_url: string; download_url: string };
}

/**
 * The server puts its own type in place of this header before the body is read, so what is given
 * here must make no difference.
 */
const put = (url: string, body: BodyInit, type = '') =>
  fetch(url, { method: 'PUT', body, headers: { 'content-type': type } });

describe('signed uploads', () => {
  test('a document is served as a download once it has arrived, and stays as it is when it comes again', async () => {
    const { upload_url, download_url } = await place({ content_type: 'text/html', file_type: 'file' });
    // The address exists, but until finish its row has an expires_at, and such rows aren't served.
    expect((await fetch(download_url)).status).toBe(404);
    expect((await put(upload_url, '<script>1</script>', 'text/html')).status).toBe(200);
    const served = await fetch(download_url);
    expect(await served.text()).toBe('<script>1</script>');
    expect(served.headers.get('content-disposition')).toMatch(/^attachment;/);
    expect(served.headers.get('x-content-type-options')).toBe('nosniff');
    // Its sender may not have got the first answer.
    expect((await put(upload_url, 'other')).status).toBe(200);
    // The second body was answered with success and left unread, because the row was already
    // finished.
    expect(await (await fetch(download_url)).text()).toBe('<script>1</script>');
  });

  test('a document is saved under the name that its card shows', async () => {
    // An empty type is replaced by application/octet-stream instead of being refused.
    const { upload_url, download_url } = await place({ content_type: '', file_type: 'file' });
    await put(upload_url, '<gpx/>');
    const asha = await server.signIn('asha');
    const attach = (name: string) =>
      asha.post('/story/post/create', { title: b64('Ride'), attachments: [{ type: 'file', url: download_url, name }] });
    await attach("sunday's ride (राइड).gpx");
    await attach('another name.exe');
    // An apostrophe in the name arrives as %27, so the text can't be split a second time inside
    // the name.
    const name = (await fetch(download_url)).headers.get('content-disposition')!.split("UTF-8''")[1];
    // encodeURIComponent leaves ' ( ) and * as they are; the server has to encode these as well
    // for this to match.
    expect(name).toMatch(/^[\w%.-]+$/);
    // The second card shows the same document under another name, and the first name has to stay.
    expect(decodeURIComponent(name)).toBe("sunday's ride (राइड).gpx");
  });

  test('what is refused leaves nothing on the disk', async () => {
    // Making an address adds a row and no file, so the listing can be compared as it is.
    const before = await readdir(join(server.dataDir, 'uploads'));
    const { upload_url } = await place({ content_type: 'image/png' });
    expect((await put(upload_url, 'no picture', 'image/png')).status).toBe(400);
    // A good picture comes before the bad one: all types have to be checked before the first file
    // is written.
    const image_data = [png, Buffer.from('no picture')].map(bytes => ({ data: bytes.toString('base64') }));
    expect((await server.client().post('/util/upload/images', { image_data })).httpStatus).toBe(400);
    // A film that says how long it is doesn't even begin.
    const answer = await new Promise<number | undefined>(done => {
      // 501 MB are announced and one byte is sent. The request is never ended, so the answer can
      // come from the header alone.
      const film = request(upload_url, { method: 'PUT', headers: { 'content-length': 501 * 2 ** 20 } });
      film.on('response', response => done(response.statusCode)).on('error', () => undefined);
      film.write('a');
    });
    expect(answer).toBe(413);
    expect(await readdir(join(server.dataDir, 'uploads'))).toEqual(before);
  });

  test('files leave room for the database, and the console says so', () => {
    const printed: string[] = [];
    const print = (line: string) => void printed.push(line);
    // These two fields are all the function needs, and with the free space given it doesn't ask
    // the disk.
    const community = { uploadsFolder: server.dataDir, print } as Community;
    // Returns a function, as toThrow has to make the call itself.
    const refuse = (byMember: boolean, gigabytes: number) => () =>
      refuseWithoutRoom(community, byMember, gigabytes * 2 ** 30);
    expect(refuse(true, 2)).not.toThrow();
    expect(refuse(false, 4)).not.toThrow();
    expect(printed).toEqual([]);
    expect(refuse(true, 0.9)).toThrow('no room');
    // The same 2 GB are enough for a member, for whom 1 GB is kept, but not for a stranger, for
    // whom it is 3.
    expect(refuse(false, 2)).toThrow('no room');
    expect(printed.join()).toMatch(/less than 1 GB left.*less than 3 GB left/);
  });

  test('what is too large keeps nobody from asking for something else on the same connection', async () => {
    const { hostname, port, pathname } = new URL((await place({ content_type: 'image/png' })).upload_url);
    // A bare socket, because fetch would choose by itself which connection the second request
    // takes.
    const phone = connect(Number(port), hostname);
    let heard = '';
    phone.on('data', answer => (heard += answer));
    // Far beyond the 15 MB of a picture, yet below what is refused by its announced length, so the
    // refusal comes in the middle of the body.
    const sent = Buffer.concat([png, Buffer.alloc(60 * 2 ** 20)]);
    phone.write(`PUT ${pathname} HTTP/1.1\r\nHost: x\r\nContent-Length: ${sent.length}\r\n\r\n`);
    phone.write(sent);
    await expect.poll(() => heard).toContain('larger than 15 MB');
    // This waits behind the rest of the 60 MB. Unless the server reads that away after refusing,
    // it never gets here.
    phone.write('GET /site/home HTTP/1.1\r\nHost: x\r\n\r\n');
    // The refusal has another status, so this can only be the answer to the second request.
    await expect.poll(() => heard).toContain('HTTP/1.1 200 OK');
    phone.destroy();
  });

  test('an address takes its file within an hour', async () => {
    const { upload_url } = await place({ content_type: 'text/plain', file_type: 'file' });
    // One minute more than the hour for which reserve keeps a place.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61 * 60_000 });
    expect((await put(upload_url, 'late')).status).toBe(404);
    vi.useRealTimers();
  });

  test('a large document may take hours on a slow line, while others send theirs', async () => {
    const document = { content_type: 'text/plain', file_type: 'file' };
    const { upload_url, download_url } = await place(document);
    const files = async () => (await readdir(join(server.dataDir, 'uploads'))).length;
    const before = await files();
    const slow = request(upload_url, { method: 'PUT', headers: { 'content-length': 4 } });
    // Listened for before the body is complete, so the answer can't be missed.
    const answer = once(slow, 'response');
    slow.write('sl');
    // Once the file is there, its row has been given a day, since that happens before the first
    // byte is written.
    await expect.poll(files).toBe(before + 1);
    // Three hours are more than the usual hour and less than the day given to a file on its way.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3 * 3_600_000 });
    // Each new address first clears away rows whose time is over, with their files. The slow
    // upload must not be among them.
    await place(document);
    slow.end('ow');
    const [{ statusCode }] = await answer;
    vi.useRealTimers();
    expect(statusCode).toBe(200);
    expect(await (await fetch(download_url)).text()).toBe('slow');
  });

  test('documents that are media, and pictures that are none, are refused', async () => {
    const refused = await server
      .client()
      .post('/util/upload_url/create', { content_type: 'image/png', file_type: 'file' });
    expect(refused.error?.message).toBe('Invalid file format');
    const { upload_url, download_url } = await place({ content_type: 'image/png' });
    // The bytes decide: an SVG has none of the known beginnings, whatever type it was announced
    // with.
    expect((await put(upload_url, '<svg onload="alert(1)"/>', 'image/png')).status).toBe(400);
    expect((await fetch(download_url)).status).toBe(404);
    // The same address again: a refused file is thrown away, but the place that was reserved for
    // it stays.
    expect((await put(upload_url, png, 'image/png')).status).toBe(200);
    expect((await fetch(download_url)).headers.get('content-type')).toBe('image/png');
  });

  test('what breaks off in the middle is never served', async () => {
    const { upload_url, download_url } = await place({ content_type: 'text/plain', file_type: 'file' });
    const files = async () => (await readdir(join(server.dataDir, 'uploads'))).length;
    const before = await files();
    await new Promise(resolve => {
      const broken = request(upload_url, { method: 'PUT', headers: { 'content-length': 1000 } });
      // Destroying a request that has no answer yet raises an error on it, which ends the waiting.
      broken.on('error', resolve);
      broken.write('half');
      // Leaves the first bytes time to reach the server, so that there is a file to clean up.
      setTimeout(() => broken.destroy(), 100);
    });
    expect((await fetch(download_url)).status).toBe(404);
    // The server hears of the break a little later, so the folder is asked until the half file is
    // gone.
    await expect.poll(files).toBe(before);
    // A line that is broken for the phone alone stays open here until long after the file has come by another one.
    const stale = request(upload_url, { method: 'PUT', headers: { 'content-length': 1000 } }).on(
      'error',
      () => undefined,
    );
    stale.write('half');
    await expect.poll(files).toBe(before + 1);
    // Each attempt writes to a file of its own and takes the final name at the end, so this one
    // can overtake the stale one.
    expect((await put(upload_url, 'whole')).status).toBe(200);
    stale.destroy();
    // For a moment there are two files more, the finished and the stale one; the finished one has
    // to remain.
    await expect.poll(files).toBe(before + 1);
    // Had both attempts written to the same file, the broken one could have damaged or removed it.
    expect(await (await fetch(download_url)).text()).toBe('whole');
  });
});

describe('a picture', () => {
  // Gives the message of the refusal, or an empty text if the picture was taken.
  const send = async (sent: Buffer, way: string) => {
    if (way === 'with a request') {
      const image_data = [{ data: sent.toString('base64') }];
      return (await server.client().post('/util/upload/images', { image_data })).error?.message ?? '';
    }
    const answer = await put((await place({ content_type: 'image/png' })).upload_url, new Uint8Array(sent));
    return (await answer.json()).error?.message ?? '';
  };

  test.each(Object.entries(picture))('is taken with 25 million pixels at most: %s', async (_kind, make) => {
    for (const way of ['with a request', 'to an address']) {
      // 5000 x 5000 is exactly 25,000,000 and still allowed; one row more makes 25,005,000.
      expect(await send(make(5000, 5000), way)).toBe('');
      expect(await send(make(5000, 5001), way)).toContain('25 million pixels');
      // Twenty bytes still tell the type, but in each of these kinds the size reaches beyond them.
      // Reading there throws a RangeError, which counts as no picture.
      expect(await send(make(5000, 5000).subarray(0, 20), way)).toBe('Invalid file format');
    }
  });

  test('has 15 MB at most, and is no other file', async () => {
    // Over the limit by just the 24 bytes of the beginning.
    expect(await send(Buffer.concat([png, Buffer.alloc(15 * 2 ** 20)]), 'to an address')).toContain('15 MB');
    const { upload_url, download_url } = await place({ content_type: '', file_type: 'file' });
    // The limit for pictures doesn't hold for documents, so these 16 MB arrive although they begin
    // like a picture.
    await put(upload_url, Buffer.concat([png, Buffer.alloc(16 * 2 ** 20)]));
    const asha = await server.signIn('asha');
    const attach = (type: string) =>
      asha.post('/story/post/create', { title: b64('Look'), attachments: [{ type, url: download_url, name: 'a' }] });
    // The stored type isn't an image, so the file can be attached as a document but shown neither
    // on a card nor as a face.
    expect((await attach('image')).httpStatus).toBe(404);
    expect((await attach('file')).status).toBe(1);
    expect((await asha.post('/user/profile/image/update', { profile_image: download_url })).httpStatus).toBe(404);
  });

  test('never comes by the way of films, on which nobody looks at it', async () => {
    // The last part of the address is the name of the row, which the cloud store would take as an
    // upload_id.
    const { pathname } = new URL((await place({ content_type: 'image/png' })).upload_url);
    const answer = await fetch(`${server.url}/v0/b/local/o?upload_id=${pathname.split('/').at(-1)}`, {
      method: 'POST',
      headers: { 'x-goog-upload-command': 'upload, finalize', 'x-goog-upload-offset': '0' },
      body: new Uint8Array(picture.png(16_000, 16_000)),
    });
    // 256 million pixels would get in unseen here. The row has no path, so the store doesn't know
    // it.
    expect(answer.status).toBe(404);
    // Nor may the attempt have finished the row.
    expect((await fetch(server.url + pathname)).status).toBe(404);
  });
});

describe('cloud file store', () => {
  // The pattern repeats after 251 bytes, which divides no power of two, so a piece of such a
  // length in the wrong place shows.
  const bytes = (length: number) => Uint8Array.from({ length }, (_, i) => i % 251);

  test.each([
    ['whole', 1000],
    ['in pieces', 700_000],
  ])('its own client sends a clip %s and reads it back', async (_, length) => {
    const app = initializeApp({ storageBucket: 'local', projectId: 'local', apiKey: 'local' }, `client ${length}`);
    try {
      const storage = getStorage(app);
      const { hostname, port } = new URL(server.url);
      // Has to come before the first request, which would otherwise go to the public service.
      connectStorageEmulator(storage, hostname, Number(port));
      // The slash, the blanks and the umlaut have to survive being encoded in the query, in the
      // path and in the address that comes back.
      const clip = ref(storage, `/ MerrowAudios/${length} ä.mp3`);
      await uploadBytesResumable(clip, bytes(length), { contentType: 'audio/mpeg' });
      // The client asks for the description by path and builds the address from the token in it.
      const address = await getDownloadURL(clip);
      // Players ask for parts of a file when somebody jumps ahead, so ranges must work.
      const served = await fetch(address, { headers: { range: 'bytes=500-' } });
      expect(served.status).toBe(206);
      expect(served.headers.get('content-type')).toBe('audio/mpeg');
      expect(Buffer.from(await served.arrayBuffer()).equals(bytes(length).subarray(500))).toBe(true);
    } finally {
      // Also after a failure, so that no client stays behind.
      await deleteApp(app);
    }
  });

  test('goes on where a broken connection stopped, and shows nothing before the end', async () => {
    const store = `${server.url}/v0/b/local/o`;
    const start = await fetch(`${store}?name=Videos/a.mp4`, {
      method: 'POST',
      headers: { 'x-goog-upload-protocol': 'resumable', 'x-goog-upload-header-content-type': 'video/mp4' },
    });
    // It already holds the upload_id, so each further request goes there unchanged.
    const address = start.headers.get('x-goog-upload-url')!;
    const send = (command: string, offset: number, body?: Uint8Array<ArrayBuffer>) =>
      fetch(address, {
        method: 'POST',
        body,
        headers: { 'x-goog-upload-command': command, 'x-goog-upload-offset': String(offset) },
      });
    const clip = bytes(1000);
    await send('upload', 0, clip.subarray(0, 400));
    // With 400 bytes there, 900 would leave a hole, and 0.5 is no place in a file.
    for (const offset of [900, 0.5]) expect((await send('upload', offset, clip.subarray(900))).status).toBe(400);
    expect((await fetch(`${store}/Videos%2Fa.mp4`)).status).toBe(404);
    // A command with neither upload nor finalize in it changes nothing and just reports.
    const state = await send('query', 0);
    expect(state.headers.get('x-goog-upload-status')).toBe('active');
    // Still 400: the two refused pieces have written nothing.
    expect(state.headers.get('x-goog-upload-size-received')).toBe('400');
    // Both commands in one request: the bytes are written first, then the file is finished.
    const end = await send('upload, finalize', 400, clip.subarray(400));
    const { downloadTokens, size } = (await end.json()) as { downloadTokens: string; size: string };
    expect(size).toBe('1000');
    // The token finds the file here; the path in the address isn't looked at.
    const served = await fetch(`${store}/Videos%2Fa.mp4?alt=media&token=${downloadTokens}`);
    expect(Buffer.from(await served.arrayBuffer()).equals(clip)).toBe(true);
  });

  test('tells where a file lies while it is new, and later nobody who tries paths', async () => {
    // The first part has no headers, so a blank line follows its boundary directly. The sound
    // itself is just the two letters.
    const body = '--x\r\n\r\n{}\r\n--x\r\nContent-Type: audio/mpeg\r\n\r\nla\r\n--x--';
    const headers = { 'x-goog-upload-protocol': 'multipart', 'content-type': 'multipart/related; boundary=x' };
    await fetch(`${server.url}/v0/b/local/o?name=1767.mp3`, { method: 'POST', headers, body });
    // Without alt=media this asks for the description, which is found by path and contains the
    // token.
    const ask = async () => (await fetch(`${server.url}/v0/b/local/o/1767.mp3`)).status;
    expect(await ask()).toBe(200);
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61 * 60_000 });
    expect(await ask()).toBe(404);
    vi.useRealTimers();
  });

  test('refuses in words what names several files', async () => {
    const store = `${server.url}/v0/b/local/o`;
    const headers = { 'x-goog-upload-protocol': 'resumable', 'x-goog-upload-header-content-type': 'video/mp4' };
    // A field given twice arrives as a list, which has to end in a refusal and not in an error
    // further on.
    for (const field of ['name', 'upload_id']) {
      const answer = await fetch(`${store}?${field}=a.mp4&${field}=b.mp4`, { method: 'POST', headers });
      expect([answer.status, await answer.json()]).toMatchObject([
        400,
        { error: { message: `"${field}" must be a text` } },
      ]);
    }
    expect((await fetch(`${store}/a.mp4?alt=media&token=a&token=b`)).status).toBe(400);
  });

  test('a recording that breaks off is no fault of the server', async () => {
    // The server's go-ahead shows that it has begun with the request, so the break is sure to hit
    // it in the middle.
    const headers = { 'x-goog-upload-protocol': 'multipart', 'content-length': 1000, expect: '100-continue' };
    const broken = request(`${server.url}/v0/b/local/o?name=a.mp3`, { method: 'POST', headers });
    // Sends the headers without a byte of the body, which would otherwise wait for the first
    // write.
    broken.on('error', () => undefined).flushHeaders();
    await once(broken, 'continue');
    broken.destroy();
    // One more round trip leaves the server time to notice the break before its lines are looked
    // at.
    await place({ content_type: 'image/png' });
    expect(server.printed.filter(line => line.includes(' failed: '))).toEqual([]);
  });

  test('takes videos and sound only', async () => {
    const refused = await fetch(`${server.url}/v0/b/local/o?name=page.html`, {
      method: 'POST',
      headers: { 'x-goog-upload-protocol': 'resumable', 'x-goog-upload-header-content-type': 'text/html' },
    });
    // The type is checked before a place is reserved.
    expect(refused.status).toBe(400);
    expect(await readdir(join(server.dataDir, 'uploads'))).not.toContain('page.html');
  });
});

test('pictures and attachments from elsewhere are refused, where a server would learn who looks at them, and from nowhere', async () => {
  const asha = await server.signIn('asha');
  const { profile_image } = (await asha.get('/me/profile')).data;
  const spy = 'https://spy.example.org/asha.png';
  // This way of changing the profile isn't asked for its answer; what counts is that the picture
  // below is still the old one.
  await asha.post('/user/profile/update', { profile_image: spy });
  expect((await asha.post('/user/profile/image/update', { profile_image: spy })).status).toBe(0);
  expect((await asha.get('/me/profile')).data.profile_image).toEqual(profile_image);

  const store = 'https://files.example.org/v0/b/ours/';
  // Settings are kept as JSON. From here on addresses below this store are allowed too.
  server.rows("INSERT OR REPLACE INTO settings VALUES ('file_store', ?)", [JSON.stringify(store)]);
  const { uploaded_urls } = (await asha.post('/util/upload/images', { image_data: [{ data: png.toString('base64') }] }))
    .data;
  // The name of a picture that really exists, so the addresses built with it can fail only because
  // of their form.
  const own = uploaded_urls[0].split('/').at(-1);
  // Two of these may pass: the clip inside the store and the scene that comes with the server. The
  // others climb out of the store with '..', name no stored file, put a real name where it doesn't
  // belong, or carry 500 characters too many.
  const sent = [
    spy,
    `${store}o/clip.mp4`,
    `${store}../theirs/clip.mp4`,
    `${server.url}/demo/scene-sea.svg`,
    '//spy.example.org',
    `${server.url}/uploads/a.png`,
    `${server.url}/site/help?token=${own}`,
    `${server.url}/v0/b/local/o/a.png?alt=media&token=${own}`,
    `${server.url}/demo/scene-sea.svg?${'x'.repeat(500)}`,
  ];
  const taken = [];
  for (const url of sent) {
    const attachments = [{ type: 'image', url, name: '' }];
    const { status } = await asha.post('/story/post/create', { title: b64('Look'), attachments });
    if (status === 1) taken.push(url);
  }
  // Compared as a list, so one address too many fails as surely as one too few.
  expect(taken).toEqual([sent[1], sent[3]]);
  // Otherwise a browser would tell other servers from which page somebody came.
  expect((await fetch(server.url)).headers.get('referrer-policy')).toBe('no-referrer');
});
