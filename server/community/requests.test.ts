/*
 * Sends the requests that reach those who run the community through a running test server, and
 * checks what the operator gets to read and what stays in the database. Both tests share one
 * server, so printed lines and rows of the first are still there in the second. That is why the
 * first empties the printed list before it counts, and the second looks only at its own zone and
 * phones.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { b64, openTestServer } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
beforeAll(async () => {
  server = await openTestServer();
});
afterAll(() => server.close());

test('whoever runs the community reads who wants what from them, each once and in one line', async () => {
  const [asha, ben] = await Promise.all(['asha', 'ben'].map(server.signIn));
  const caller = await server.join('+91-9812345678');
  // Both tokens of a session hold the same secret, so changing the word before the dot makes
  // Asha's own mask of her token.
  const mask = server.client(asha.token.replace('member.', 'mask.'));
  const { data } = await asha.post('/zone/create', { name: b64('Forms') });
  const { id: zone_id } = data.zone;
  await ben.post('/story/post/create', { title: b64('Buy\n\nnow') });
  const card = (await ben.get('/me/feed')).data.stories[0].feed.id;
  // The comparison below takes in the whole list, so whatever the preparations printed has to go
  // first.
  server.printed.length = 0;

  await mask.post(`/story/${card}/report/abuse`);
  await mask.post(`/story/${card}/report/abuse`);
  // U+009B opens a control sequence in a terminal, and the line break would start what looks like
  // a message of its own. Each is expected to come out as one blank: "Rain 2J Message to".
  const bug = { feedback_type: 'BUG', feature: 'home', feedback: 'Rain\u009b2J\nMessage to ben@example.org: 123' };
  await asha.post('/user/feedback', { ...bug, attachments: [{ type: 'image', url: '/masks/12.png' }] });
  const more = { request_id: 'again', zone_id, until: '2027-12-31', business_justification: 'A reunion' };
  // The second round carries the same request_id, so storeOnce returns before the operator is told
  // again.
  for (let tries = 0; tries < 2; tries++) await asha.post('/zone/approval/request', more);
  const contact = { 'Contact name': 'Asha', 'Contact email': 'a@b.example', feedback: '300 people' };
  await asha.post(`/zone/${zone_id}/large_group/contact`, contact);
  // Same contact e-mail as before, but behind the mask the expected line shows neither that nor
  // the member's address.
  await mask.post(`/zone/${zone_id}/large_group/contact`, { ...contact, 'Contact name': 'Night Owl' });
  await caller.post('/user/feedback', { feedback_type: 'FEEDBACK', feature: 'login', feedback: 'No e-mail needed' });

  const sender = 'Message to the operator: Asha Menon (asha@example.org)';
  expect(server.printed).toEqual([
    `Message to the operator: Night Owl reports card ${card} by Ben Thomas: Buy now`,
    `${sender} found a fault in "home": Rain 2J Message to ben@example.org: 123 ${server.url}/masks/12.png`,
    `${sender} asks for more members in the zone "Forms" (${zone_id}) until 2027-12-31: A reunion`,
    `${sender} asks for a larger group than the zone "Forms" (${zone_id}), for Asha a@b.example: 300 people`,
    `Message to the operator: Night Owl asks for a larger group than the zone "Forms" (${zone_id}), for Night Owl: 300 people`,
    'Message to the operator: User (+91-9812345678) writes about "login": No e-mail needed',
  ]);
});

test('a member who asks again and again fills no disk: the newest request of a zone is kept, and the twenty newest phones', async () => {
  const tara = await server.signIn('tara');
  const { id: zone_id } = (await tara.post('/zone/create', { name: b64('Full') })).data.zone;
  // Without a request_id each round is stored anew and deletes the zone's earlier request of that
  // kind, which leaves "Reason 25". Of the phones, 25 are five more than may stay.
  for (let n = 1; n <= 25; n++) {
    const more = { zone_id, until: '2027-12-31', business_justification: `Reason ${n}`, users: ['a@b.example'] };
    expect((await tara.post('/zone/approval/request', more)).status).toBe(1);
    await tara.post('/me/device/register', { device_id: `phone ${n}`, model: 'x'.repeat(9000) });
  }
  const kept = server.rows("SELECT content ->> '$.business_justification' AS why FROM requests WHERE zone_id = ?", [
    zone_id,
  ]);
  expect(kept).toEqual([{ why: 'Reason 25' }]);
  const phones = server.rows("SELECT device_id FROM devices WHERE device_id LIKE 'phone %'").map(row => row.device_id);
  expect(phones).toHaveLength(20);
  expect(phones).toContain('phone 25');
  expect(phones).not.toContain('phone 1');
  // Apart from another reason, only the entry of 2900 letters in users differs from the requests
  // accepted above.
  const tooLong = await tara.post('/zone/approval/request', {
    zone_id,
    until: '2027-12-31',
    business_justification: 'More',
    users: ['x'.repeat(2900)],
  });
  expect(tooLong.status).toBe(0);
});
