/*
 * Drives signed-in pages against one running community and checks what cards in the feed look like
 * and how they answer to a finger. What a card holds is set in one of two ways: by rewriting the
 * server's answer for the first page of the feed, or by writing rows straight into `app.db`. A
 * rewritten answer shows only once the feed is asked for again, so each such test sets its route
 * first and reloads after it. Locators search anew at each use, so they go on finding a card whose
 * text has changed meanwhile.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { FeedItem } from '../src/records/card.ts';
import { toBase64 } from '../src/text/encode.ts';
import { community } from './support/community.ts';
import { askAs } from './support/phone.ts';

const app = community();

const LAKE = 'The lake path is open again';
const SCHOOL = 'Finished: a courtyard school for 200 children';

const cards = (page: Page) => page.getByRole('article');
/**
 * Matches a part of the text, in capitals or not, and takes the topmost card if several have it.
 */
const card = (page: Page, title: string) => cards(page).filter({ hasText: title }).first();
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });

it('leaves texts of strangers what they are: texts, on cards no wider than the phone', async () => {
  const asha = await app.member('asha@example.org');
  app.allow(/ERR_UNKNOWN_URL_SCHEME/);
  // Markup that would run a script, something that looks like JSON, the character that turns the
  // writing direction around, and 3000 letters without a place to break the line.
  const text = `<img src="x" onerror="document.title = 'mine'"> {"id": "1", "name": "<b>"} \u202e${'W'.repeat(3000)}`;
  await asha.route('**/me/feed?page=1&*', async route => {
    const answer = await (await route.fetch()).text();
    // `JSON.parse` hands over inner values before the ones around them and doesn't look into what
    // it gets back. So the comment put in for `latest_comments` keeps its `user: null`, and its
    // description isn't replaced a second time.
    const tamper = (key: string, value: unknown) => {
      if (/^(title|description|name|domain|excerpt|display_location)$/.test(key)) return text;
      if (/^(url|link)$/.test(key)) return 'javascript:document.title = "mine"';
      return key === 'latest_comments' ? [{ id: '1', user: null, description: text }] : value;
    };
    await route.fulfill({ json: JSON.parse(answer, tamper) });
  });
  await asha.reload();
  await expect.poll(() => cards(asha).count()).toBe(10);
  // Takes the right edges rather than the widths, so a card that is pushed aside fails as well as
  // one that is stretched.
  const widest = await asha.evaluate(() =>
    Math.max(...Array.from(document.querySelectorAll('article'), article => article.getBoundingClientRect().right)),
  );
  expect(widest).toBeLessThanOrEqual(390);
  await expect.poll(() => asha.locator('img[src="x"]').count()).toBe(0);
  // Both the `onerror` in the text and the `javascript:` addresses would set this title, so it
  // gives away either of them if it ran.
  expect(await asha.title()).not.toBe('mine');
});

it('paints no text over the card of somebody else, however many accents it has', async () => {
  const asha = await app.member('asha@example.org', { reducedMotion: 'reduce' });
  // Combining marks pile up on the letter before them, here high enough to reach into the card
  // above.
  const accents = '\u0308'.repeat(200);
  await asha.route('**/me/feed?page=1&*', async route => {
    const answer = await (await route.fetch()).json();
    // Only the first story has n = 0 and becomes 'Mine'. The others are 'odd', so the first odd
    // card is the one right below it.
    for (const [n, { feed }] of answer.data.stories.entries()) {
      const title = n ? `x${accents}x${accents} odd` : 'Mine';
      // So old that it says the same in the next minute.
      const published_at = '2020-01-01T00:00:00';
      // Without a description and comments, less is left on the cards that could differ between
      // two pictures.
      const empty = { description: '', latest_comments: [], comments: [] };
      Object.assign(feed, { type: 'Story.Post', title, published_at, ...empty });
    }
    await route.fulfill({ json: answer });
  });
  // Pictures come when they like.
  await asha.route(/\.(svg|png|jpe?g)$/, route => route.abort());
  // The browser reports each picture aborted above with this error.
  app.allow(/ERR_FAILED/);
  await asha.reload();
  await card(asha, 'odd').waitFor();
  await card(asha, 'Mine').scrollIntoViewIfNeeded();
  // Gives the odd card another title and takes a picture of the card above it. A screenshot of an
  // element shows whatever is painted within its box, so accents that spill over from below are in
  // it.
  const drawn = async (titleBelow: string) => {
    await card(asha, 'odd').evaluate((article, title) => {
      const letters = document.createTreeWalker(article, NodeFilter.SHOW_TEXT);
      // Both titles end in ' odd', so the same text is found again when it is swapped back.
      while (letters.nextNode())
        if (/ odd$/.test(letters.currentNode.textContent!)) letters.currentNode.textContent = title;
    }, titleBelow);
    return (await card(asha, 'Mine').screenshot()).toString('base64');
  };
  // The page comes piece by piece, so both are drawn until nothing else differs.
  const isTheSame = async () => (await drawn(`x${accents}x${accents} odd`)) === (await drawn('xx odd'));
  await expect.poll(isTheSame).toBe(true);
});

it('shows the photos of a card side by side, the next one looking in', async () => {
  const asha = await app.member('asha@example.org');
  const photo = (number: number) => card(asha, SCHOOL).getByRole('button', { name: `Picture ${number}` });
  await photo(1).scrollIntoViewIfNeeded();
  // The second photo has to start on the same line, after a gap, and far enough left to be seen:
  // below 360, more than 30 pixels of it lie within the 390 that the first test allows a card.
  const [first, second] = [(await photo(1).boundingBox())!, (await photo(2).boundingBox())!];
  expect(second.y).toBe(first.y);
  expect(second.x).toBeGreaterThan(first.x + first.width);
  expect(second.x).toBeLessThan(360);
});

it('offers whom to mention above the shortest card too', async () => {
  const asha = await app.member('asha@example.org');
  await asha.route('**/me/feed?page=1&*', async route => {
    const answer = await (await route.fetch()).json();
    for (const { feed } of answer.data.stories) feed.title = 'Hi';
    await route.fulfill({ json: answer });
  });
  await asha.reload();
  const reply = card(asha, 'Hi').getByRole('textbox');
  await reply.click();
  await reply.fill('@');
  // A click waits until the option can be hit at its middle, so a list that is cut off or covered
  // would fail here.
  await asha.getByRole('option').first().click();
  expect(await reply.inputValue()).toMatch(/^@\[.+\]$/);
});

it('shows the hint of a reply box whole, however wide the box is', async () => {
  const asha = await app.member('asha@example.org');
  const cut = await card(asha, LAKE)
    .getByRole('textbox')
    .evaluate(field => {
      const row = field.closest<HTMLElement>('writing-row')!;
      // Tries the widths from 200 to 399 and keeps those at which the empty box has more to show
      // than fits. Reading `scrollHeight` makes the browser lay out the page at once, so no wait
      // is needed between two widths. If the test fails, the list names the widths at fault.
      return Array.from({ length: 200 }, (_, n) => 200 + n).filter(width => {
        row.style.width = `${width}px`;
        return field.scrollHeight > field.clientHeight;
      });
    });
  expect(cut).toEqual([]);
});

it('keeps an answer in sight when its picture comes above it', async () => {
  const asha = await app.member('asha@example.org');
  const row = asha.getByRole('article').nth(1).locator('writing-row');
  await row.getByRole('textbox').fill('From this morning');
  // With the row at the lower edge, a picture that comes in above it would push the button out of
  // sight.
  await row.evaluate(row => row.scrollIntoView({ block: 'end' }));
  await row.getByRole('button', { name: 'Attach' }).click();
  // The wait starts before the click that opens the chooser, or the event could be missed.
  const chooser = asha.waitForEvent('filechooser');
  await asha.getByRole('button', { name: 'Photo', exact: true }).click();
  await (await chooser).setFiles({ name: 'a.png', mimeType: 'image/png', buffer: await asha.screenshot() });
  await asha.getByRole('button', { name: 'Remove picture' }).waitFor();
  const isSeen = () =>
    row.getByRole('button', { name: 'Send' }).evaluate(send => {
      // Asks what lies at the middle of the button. Outside the screen that is null, which
      // `contains` answers with false, and something lying over the button gives false too.
      const { x, y, width, height } = send.getBoundingClientRect();
      return send.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    });
  await expect.poll(isSeen).toBe(true);
});

it('shows the best ten answers to a question and the own one, the others when asked for, and all where it stands alone', async () => {
  const ravi = await app.member('ravi@example.org');
  const ask = await askAs(ravi, app.url);
  const title = 'Which book do you give away most often?';
  await ask('/story/poll/create', { title: toBase64(title), type: 'recommend' });
  // Takes the first story for the poll just created, so this has to follow at once.
  const { id } = (await ask<{ stories: FeedItem[] }>('/me/feed')).stories[0].feed;
  // Asha's stands in the middle, with her own vote alone.
  app.db.run(
    `WITH RECURSIVE numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 15)
      INSERT INTO poll_options (card_id, author_id, name)
      SELECT ?, CASE n WHEN 8 THEN 1 ELSE 20 + n END, 'Book ' || n || '.' FROM numbers`,
    [id],
  );
  // Book n gets its author's vote and those of members 40 to 40 + |n - 8|. Book 1 has 1 + 8 = 9
  // votes, Book 7 has 1 + 2 = 3, and Book 8 has only Asha's. So 6, 7, 9 and 10 fall behind the
  // best ten.
  app.db.run(
    `INSERT INTO poll_votes SELECT poll_options.id, members.id FROM poll_options, members
      WHERE card_id = ? AND (members.id = author_id OR (name <> 'Book 8.' AND members.id BETWEEN 40 AND 40 + abs(author_id - 28)))`,
    [id],
  );
  const asha = await app.member('asha@example.org');
  const answers = () =>
    card(asha, title)
      .getByRole('button', { name: /^Book / })
      .allInnerTexts();
  // Cuts off 'Book ' and reads up to the full stop: 'Book 12.' gives 12, whatever follows it.
  const books = async () => (await answers()).map(text => parseInt(text.slice(5)));
  // Ten with the most votes and Asha's 8, in the order in which they were added, not by votes.
  const best = [1, 2, 3, 4, 5, 8, 11, 12, 13, 14, 15];
  await expect.poll(books).toEqual(best);
  await card(asha, title).getByRole('button', { name: 'SEE MORE' }).click();
  await expect.poll(books).toEqual(Array.from({ length: 15 }, (_, n) => n + 1));
  await card(asha, title).getByRole('button', { name: 'SEE LESS' }).click();
  await expect.poll(books).toEqual(best);

  const me = (await (await askAs(asha, app.url))<{ id: string }>('/me/profile')).id;
  // Ravi mentions Asha by her id, which gives her a notification that leads to this card.
  await ask(`/story/${id}/update-comment`, { description: toBase64(`And yours, @[${me}]?`) });
  await button(asha, 'Notifications').click();
  await button(asha, /Ravi.*mentioned you/)
    .first()
    .click();
  // On the page opened from the notification all 15 are there without a tap on SEE MORE.
  await expect.poll(books).toHaveLength(15);
});
