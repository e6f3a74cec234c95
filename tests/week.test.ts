/*
 * Plays one long story on three phones and then compares the numbers on their screens with those
 * of the server. New members sign in with the code from the server's output, found a zone, write,
 * chat, wear a mask and leave, while some answers and connections are lost on purpose. Each day
 * builds on what the days before left behind, down to the page that a phone shows, so steps can't
 * be moved or dropped alone. At the end the same data is asked for directly, with the token of
 * each phone.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { FeedItem } from '../src/records/card.ts';
import type { MemberProfile } from '../src/records/members.ts';
import type { Zone, ZonesOverview } from '../src/records/zones.ts';
import { community } from './support/community.ts';
import { liveLine } from './support/live-line.ts';
import { askAs, goBack, introduce, loseAnswer, pressSend, trySigningIn } from './support/phone.ts';

const app = community();

const ZONE = 'Night Walkers';
const FULL_MOON = 'Who walks under the full moon?';

/**
 * Names match in part and in any case here, and the first match in the page wins. Where a longer
 * name could get in the way, callers pass an anchored pattern or search within a card or dialog.
 */
const button = (page: Page | Locator, name: string | RegExp) => page.getByRole('button', { name }).first();
const field = (page: Page, name: string | RegExp) => page.getByRole('textbox', { name });
const dialog = (page: Page) => page.getByRole('dialog').last();
const card = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text }).first();
const composer = (page: Page) => page.getByRole('region', { name: 'New card' });
const zoneName = (page: Page) => page.getByRole('heading', { name: ZONE, level: 1 });

/** Somebody whom nobody knows yet signs in with the code that was sent, and fills in the membership card. */
async function join(name: string): Promise<Page> {
  const address = `${name.split(' ')[0].toLowerCase()}@example.org`;
  const page = await app.open();
  // A function, because the line is printed only after the sign-in has asked for a code. The
  // newest line with this address counts, and its last six characters are the code.
  const code = () => app.printed.findLast(line => line.includes(address))!.slice(-6);
  await trySigningIn(page, address, code);
  await introduce(page, name);
  return page;
}

async function openZone(page: Page): Promise<void> {
  await page.getByRole('tab', { name: 'ZONES' }).click();
  await button(page, ZONE).click();
  await zoneName(page).waitFor();
}

/** The number that a control shows, or tells a screen reader. */
async function count(control: Locator): Promise<number> {
  // 'Like, 2' gives 2, and a name without digits gives 0. The label goes before the text, and of
  // several numbers the first is taken.
  const name = (await control.getAttribute('aria-label')) ?? (await control.innerText());
  return Number(/\d+/.exec(name)?.[0] ?? 0);
}

it('three new members live a week in a zone of their own, and every phone counts what the server counts', async () => {
  app.allow(/ERR_|WebSocket/);

  // Monday: one founds the zone on a bad line, and sees the others come, who have never been here.
  const mia = await join('Mia Fernandes');
  await mia.getByRole('tab', { name: 'ZONES' }).click();
  await mia.getByText('No zones yet.').waitFor();
  await button(mia, 'Create Zone').click();
  await field(mia, 'GIVE YOUR ZONE A NAME').fill(ZONE);
  await field(mia, 'ADD A DESCRIPTION').fill('Slowly, and without a lamp');
  // Typed key by key, with the space at the end, where `fill` would put in the whole text at once.
  await field(mia, 'LIFE: Enter #tags').pressSequentially('walking ');
  // The server founds the zone but its answer is lost. The invitations below can follow only if
  // the app copes with that by itself.
  await loseAnswer(mia, '**/zone/create');
  await button(mia, 'Create').click();
  await button(mia, 'EMAIL').click();
  await field(mia, 'Email #1').fill('leo@example.org');
  await field(mia, 'Email #2').fill('noa@example.org');
  await button(mia, /^Invite Members$/i).click();
  await button(mia, 'Okay').click();
  await goBack(mia);
  await openZone(mia);
  // The invitations are out by now, so these two find themselves in the zone right after the
  // membership card; nobody opens it for them.
  const [leo, noa] = await Promise.all([join('Leo Kurian'), join('Noa Shetty')]);
  const phones = [mia, leo, noa];
  for (const phone of phones) {
    await zoneName(phone).waitFor();
    // The founder's phone has had the zone open since before the others came, so its number must
    // rise to 3 without a reload.
    await button(phone, /3\s+members$/).waitFor();
  }

  // Tuesday: a card whose answer gets lost is published once, and liked and answered at once.
  await composer(mia).getByRole('textbox').first().fill(`${FULL_MOON} #walking`);
  await pressSend(mia);
  // Set between the two taps: SEND has only brought up the question where the card is to go, and
  // the button in the dialog publishes it.
  await loseAnswer(mia, '**/story/post/create');
  await button(dialog(mia), 'Send').click();
  await Promise.all(
    [leo, noa].map(async phone => {
      await button(card(phone, FULL_MOON), /^Like/).click();
      await card(phone, FULL_MOON).getByRole('textbox').fill('I do');
      await button(card(phone, FULL_MOON), 'Send').click();
    }),
  );
  await button(card(mia, FULL_MOON), 'Like, 2').waitFor();
  await button(card(mia, FULL_MOON), 'Comments, 2').waitFor();

  // Wednesday: they talk. One hears nothing for a while, what another one says gets through with the second try.
  const line = await liveLine(leo);
  await openZone(leo);
  for (const phone of phones) await button(phone, 'Chats').click();
  const say = async (phone: Page, text: string) => {
    await field(phone, 'Write message ...').fill(text);
    // The last one belongs to the chat on top; the zone below has Send buttons on its cards.
    await phone.getByRole('button', { name: 'Send', exact: true }).last().click();
  };
  await say(mia, 'Bring warm socks');
  await card(leo, 'warm socks').waitFor();
  const mend = await line.cut();
  // One failure, so the app's own second try gets through and no one has to tap again.
  await noa.route('**/send/message', route => route.abort('connectionreset'), { times: 1 });
  await say(noa, 'And tea');
  await card(mia, 'And tea').waitFor();
  // Zero means something here because the founder has already received the message: the server has
  // passed it on, and the phone that was cut off still lacks it. After the mending it must arrive
  // without a reload.
  await expect.poll(() => card(leo, 'And tea').count()).toBe(0);
  mend();
  await card(leo, 'And tea').waitFor();
  for (const phone of phones) await goBack(phone);

  // Thursday: one of them puts on a mask, and only the mask speaks.
  await goBack(leo);
  const openProfile = async () => {
    await button(leo, 'Menu').click();
    await button(leo.getByRole('navigation', { name: 'menu' }), 'My Profile').click();
  };
  // A locator is looked up anew at every use, so this one serves both visits to the profile.
  const mask = leo.getByRole('switch');
  await openProfile();
  await mask.click();
  await button(leo, 'OK').click();
  await button(leo, 'edit').click();
  await button(leo, 'Add Mask').click();
  await field(leo, 'Pick your masked name').fill('Paper Moth');
  // Anchored at both ends, so that 7 doesn't also find a mask whose number begins with 7.
  await button(leo, /^Pick your mask, 7$/).click();
  await button(leo, 'Done').click();
  await button(leo, 'Done').click();
  await openProfile();
  await mask.click();
  await leo.getByText('MASK ON').waitFor();
  await goBack(leo);
  await openZone(leo);
  await card(leo, FULL_MOON).getByRole('textbox').fill('I bring the moon');
  await button(card(leo, FULL_MOON), 'Send').click();
  for (const phone of [mia, noa]) {
    await card(phone, FULL_MOON).getByText('Paper Moth').first().waitFor();
    // Two comments from Tuesday and the one under the mask make 3.
    await button(card(phone, FULL_MOON), 'Comments, 3').waitFor();
  }

  // Friday: another one leads with the founder, and is followed.
  await button(mia, 'Zone Members').click();
  await mia.getByRole('listitem').filter({ hasText: 'Noa Shetty' }).getByText('MEMBER', { exact: true }).click();
  await mia.getByRole('checkbox', { name: 'LEADER' }).check();
  await button(mia, 'OK').click();
  await goBack(mia);
  // A member's own row says You instead of the name, which is how the leader's own phone finds it
  // on Sunday.
  const leader = (phone: Page) => phone.getByRole('listitem').filter({ hasText: /Noa Shetty|You/ });
  for (const phone of [mia, leo]) {
    await button(leader(phone), 'Follow').click();
    await button(leader(phone), 'Unfollow').waitFor();
  }

  // Saturday: the one with the mask leaves, though he hears nothing of it.
  await loseAnswer(leo, '**/leave');
  await button(leo, 'More zone options').click();
  await button(dialog(leo), 'Exit zone').click();
  await leo.getByRole('tab', { name: 'ZONES', selected: true }).waitFor();

  // Sunday: without a look at anything anew, the phones count what the server counts.
  const overview = async (phone: Page) => {
    const ask = await askAs(phone, app.url);
    const { PRIVATE } = await ask<ZonesOverview>('/zone/all/overview', { s: '', sort_by: 'position' });
    // Undefined for somebody who is no longer in the zone. The last comparison relies on that.
    return PRIVATE.list.find(({ zone }) => zone.name === ZONE);
  };
  const { id } = (await overview(mia))!.zone;
  for (const phone of [mia, noa]) {
    const ask = await askAs(phone, app.url);
    const { members_count } = await ask<Zone>(`/zone/${id}`);
    const [{ feed }, ...others] = await ask<FeedItem[]>(`/zone/${id}/timeline?page=1&page_size=10`);
    // Three members less the one who left make 2. His like stays, so there are 2, and 2 comments
    // plus 1 from the mask make 3. One card in the timeline shows that Tuesday's lost answer
    // didn't publish it twice.
    const counted = [members_count, feed.likes, feed.comments.length, 1 + others.length];
    expect(counted).toEqual([2, 2, 3, 1]);
    const controls = [
      button(phone, /members$/),
      ...[/^Like/, /^Comments/].map(name => button(card(phone, FULL_MOON), name)),
    ];
    const shown = async () => [...(await Promise.all(controls.map(count))), await phone.getByRole('article').count()];
    await expect.poll(shown).toEqual(counted);
  }
  // Two followed on Friday; with one of them gone from the zone, 1 is left.
  await button(leader(noa), '1 Follower').click();
  await noa.locator('page-viewfollowers-list').getByText('Mia Fernandes').waitFor();
  await goBack(noa);

  // Out of the zone as well, so that the next message stays unread and is counted on the Chats
  // button.
  await goBack(noa);
  await button(mia, 'Chats').click();
  await say(mia, 'Same time next week?');
  await button(noa, 'Chats, 1').waitFor();
  await goBack(mia);
  await goBack(mia);
  for (const phone of phones) {
    await phone.getByRole('tab', { name: 'ZONES' }).click();
    const ask = await askAs(phone, app.url);
    const counted = async () => {
      const me = await ask<MemberProfile>('/me/profile');
      return [me.new_notification_count, me.unread_messages_count, (await overview(phone))?.count];
    };
    const tile = phone.getByRole('button', { name: ZONE });
    // The tile is counted first because that doesn't wait, while reading the label of a missing
    // one would run into the timeout. For the member who left, both sides then say undefined.
    const shown = async () => [
      await count(button(phone, /^Notifications/)),
      await count(button(phone, /^Chats/)),
      (await tile.count()) ? await count(tile) : undefined,
    ];
    // The server is asked once and its numbers stay fixed, while the screen is read again and
    // again until it has caught up.
    await expect.poll(shown).toEqual(await counted());
  }
}, 180_000);
