/*
 * Checks when TypedLink looks a link up, what it shows and which refusals it reports. The fake
 * post records each address in asked and keeps its promise open in answers, so a test can settle
 * requests in whichever order it likes. An address must have been asked for before answer or fail
 * is called with it.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { Api } from '../../providers/api/api';
import { Failure } from '../../providers/api/failure';
import { TypedLink } from './typed-link';

const ONE = 'http://one.org';
const TWO = 'http://two.org';
const settled = () => new Promise(resolve => setTimeout(resolve));

/** Requests are answered when the test says so. */
function page() {
  const asked: string[] = [];
  const answers = new Map<string, { come: (preview: object) => void; fail: (error: Error) => void }>();
  const post = (_path: string, { url }: { url: string }) => {
    asked.push(url);
    return new Promise((come, fail) => answers.set(url, { come, fail }));
  };
  TestBed.configureTestingModule({ providers: [TypedLink, { provide: Api, useValue: { post } }] });
  const link = TestBed.inject(TypedLink);
  return {
    asked,
    look: (text: string, pause?: number) => link.look(() => text, pause),
    link,
    shown: (text: string) => link.preview(text)?.title,
    answer: (url: string) => answers.get(url)!.come({ title: url }),
    fail: (url: string, error: Error) => answers.get(url)!.fail(error),
  };
}

it('shows each text its own link, whichever answer comes last, and asks once for each', async () => {
  const { look, shown, answer, asked } = page();
  // Without a pause look makes its request before it first waits, so both can be answered on the
  // lines that follow.
  void look(`see ${ONE}`);
  void look(TWO);
  answer(TWO);
  answer(ONE);
  await settled();
  expect([`see ${ONE}`, `${TWO}\nand more`, `${ONE} ${TWO}`, 'no link', ''].map(shown)).toEqual([
    ONE,
    TWO,
    ONE,
    undefined,
    undefined,
  ]);
  await look(`${ONE} again`);
  expect(asked).toEqual([ONE, TWO]);
});

it('asks for a link that has rested, and says nothing of one that has gone', async () => {
  const { link, asked, fail } = page();
  let text = ONE;
  const gone = link.look(() => text, 1);
  // The text changes during the pause, so ONE is not asked for and asked will hold only TWO.
  text = TWO;
  expect(await gone).toBe('');
  const refused = link.look(() => text, 1);
  await expect.poll(() => asked).toEqual([TWO]);
  // The link goes while its request is still open, so its refusal is not reported.
  text = '';
  fail(TWO, new Failure('No preview', 0));
  expect(await refused).toBe('');
});

it('tells what the server says against a link once, and asks again when its answer got lost', async () => {
  const { look, asked, fail } = page();
  const refused = look(ONE);
  fail(ONE, new Failure('No preview', 0));
  expect(await refused).toBe('No preview');
  // A refused link stays among those asked for, while a lost one is taken out again.
  expect(await look(`${ONE} `)).toBe('');
  const lost = look(TWO);
  fail(TWO, new Failure(''));
  expect(await lost).toBe('');
  void look(TWO);
  expect(asked).toEqual([ONE, TWO, TWO]);
});
