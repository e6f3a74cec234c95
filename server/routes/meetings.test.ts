/*
 * Checks over HTTP who can start a meeting in a zone, who gets its link by mail and what the link
 * shows to others. One server and one zone serve all tests: Asha has made the zone, Tara is
 * invited to it and Rahul stays outside. Messages aren't really sent but collected in
 * server.printed, which the tests read to see what went out.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TOO_MANY_CALLED } from '../../src/records/meetings.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let [asha, tara, rahul]: Client[] = [];
let zone: string;
const ids: string[] = [];

beforeAll(async () => {
  server = await openTestServer();
  [asha, tara, rahul] = await Promise.all(['asha', 'tara', 'rahul'].map(server.signIn));
  // One after the other, so that ids keeps the order Asha, Tara, Rahul; the tests pick members by
  // position.
  for (const who of [asha, tara, rahul]) ids.push((await who.get('/me/profile')).data.id);
  const { data } = await asha.post('/zone/create', { name: b64('Radio club'), description: b64('x') });
  zone = data.zone.id;
  await asha.post(`/zone/${zone}/invite`, { invite_members: { users: [ids[1]], emails: [] } });
});
afterAll(() => server.close());

/**
 * Asks for an account first, since its id and auth have to come back with the request for the
 * meeting. The host's id is separate from the client, so a test can name a host who isn't the
 * caller.
 */
async function call(host: Client, hostId: string, guests: string[]) {
  const account = await host.get('/video/account/available');
  expect(account.data).toMatchObject({ status: 'IDLE', account_id: expect.any(String), auth: expect.any(String) });
  return host.post('/zone/create_meeting', {
    user_ids: guests,
    host_user_id: hostId,
    video_type: 'VIDEO',
    zone_id: zone,
    user_id: account.data.account_id,
    auth: account.data.auth,
    topic: 'Antennas',
  });
}

test('a member calls members of the zone, who find the meeting running', async () => {
  const { data } = await call(asha, ids[0], [ids[1]]);
  const [, meeting] = data.join_url.match(/\/meet\/(\d+)\?pwd=\w+$/);
  expect(await (await fetch(data.join_url)).text()).toContain('Antennas');
  expect((await server.client().get(`/zone/meeting/available/${meeting}`)).data.message).toBe('Active');
  expect((await server.client().get('/zone/meeting/available/999')).data.message).toContain('over');

  const participants = [
    { email: 'tara@example.org', name: 'Tara' },
    { email: '', name: 'Somebody' },
  ];
  expect((await asha.post('/util/send-zoom-mail', { start_url: data.join_url, participants })).status).toBe(1);
  // Two participants but one message: the one without an address is left out, and the request
  // still succeeds.
  expect(server.printed.filter(line => line.includes(data.join_url))).toHaveLength(1);

  const stranger = {
    start_url: data.join_url,
    participants: [...participants, { email: 'rahul@example.org', name: 'Rahul' }],
  };
  // One participant from outside the zone is enough to have the whole request refused.
  expect((await asha.post('/util/send-zoom-mail', stranger)).httpStatus).toBe(403);
  expect((await rahul.post('/util/send-zoom-mail', { ...stranger, participants })).httpStatus).toBe(404);
  // The number of the meeting is right here and only the pwd is wrong, which is answered like a
  // meeting that doesn't exist.
  expect(
    (await asha.post('/util/send-zoom-mail', { start_url: `${server.url}/meet/${meeting}?pwd=guess`, participants }))
      .httpStatus,
  ).toBe(404);
  // Still the single message from before: none of the refused requests has reached even the
  // participants who are members.
  expect(server.printed.filter(line => line.includes('/meet/'))).toHaveLength(1);
});

test('the way to a meeting is sent as the server knows it, whatever address its host has used', async () => {
  const { start_url } = (await call(asha, ids[0], [ids[1]])).data;
  const elsewhere = (address: string) => address.replace('127.0.0.1', 'localhost');
  const answer = await fetch(elsewhere(`${server.url}/util/send-zoom-mail`), {
    method: 'POST',
    headers: { token: asha.token },
    body: JSON.stringify({ start_url: elsewhere(start_url), participants: [{ email: 'tara@example.org' }] }),
  });
  expect(answer.status).toBe(200);
  expect(server.printed.at(-1)).toContain(`Message to tara@example.org`);
  expect(server.printed.at(-1)).toContain(start_url);
});

test('an invitation comes in the language of the member, and from nobody whom they have blocked', async () => {
  const { start_url } = (await call(asha, ids[0], [ids[1]])).data;
  const send = () => asha.post('/util/send-zoom-mail', { start_url, participants: [{ email: 'tara@example.org' }] });
  await tara.post('/user/set/language', { language: 'hindi' });
  await send();
  const latest = server.printed.at(-1);
  expect(latest).toContain('Asha Menon ने आपको मीटिंग "Antennas" में बुलाया है');
  await tara.get(`/user/${ids[0]}/block`);
  // Asha gets the usual success and doesn't learn of the block; only the unchanged last message
  // shows that nothing was sent.
  expect((await send()).status).toBe(1);
  expect(server.printed.at(-1)).toBe(latest);
  // The server is shared, and later tests have Asha call Tara again.
  await tara.get(`/user/${ids[0]}/unblock`);
});

test('strangers neither host nor join, and a guessed link tells them nothing', async () => {
  // A guest from outside the zone and a host other than the caller are both refused with 403. In
  // the third call the caller is the outsider, and gets 404.
  expect((await call(asha, ids[0], [ids[2]])).httpStatus).toBe(403);
  expect((await call(asha, ids[1], [ids[1]])).httpStatus).toBe(403);
  expect((await call(rahul, ids[2], [ids[1]])).httpStatus).toBe(404);

  const { start_url } = (await call(asha, ids[0], [ids[1]])).data;
  const { id } = (await rahul.post('/get/chat/user', { to_user: ids[1] })).data;
  // The pattern replaces only the word characters at the end, the pwd, so both links name the same
  // meeting.
  const previews = [start_url, start_url.replace(/\w+$/, 'guess')].map(async link => {
    const { data } = await rahul.post(`/chat/${id}/send/message`, { message: b64(link) });
    return data.link_preview?.title;
  });
  expect(await Promise.all(previews)).toEqual(['Antennas', undefined]);
});

test('nobody calls more members at once than the app offers', async () => {
  // The same member 1001 times: repeated ids count towards the limit, so no crowd of members is
  // needed.
  const answer = await call(asha, ids[0], Array(1001).fill(ids[1]));
  expect(answer).toMatchObject({ httpStatus: 400, error: { message: TOO_MANY_CALLED.english } });
});
