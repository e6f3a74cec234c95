import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { Api } from '../../providers/api/api';
import { TypedLink } from './typed-link';

const preview = (url: string) => ({ title: url, description: '', image: '', domain: '', url });
const settled = () => new Promise(resolve => setTimeout(resolve));

/** Requests are answered when the test says so. */
function page() {
  const asked: string[] = [];
  const answers = new Map<string, () => void>();
  const post = (_path: string, { url }: { url: string }) => {
    asked.push(url);
    return new Promise(resolve => answers.set(url, () => resolve(preview(url))));
  };
  TestBed.configureTestingModule({ providers: [TypedLink, { provide: Api, useValue: { post } }] });
  return { link: TestBed.inject(TypedLink), asked, answers };
}

it('shows the latest link, in the box that held it', async () => {
  const { link, asked, answers } = page();
  link.look('a', 'see http://one.org');
  link.look('b', 'http://two.org');
  answers.get('http://two.org')!();
  answers.get('http://one.org')!();
  await settled();
  expect([link.preview('a'), link.preview('b')?.title]).toEqual([null, 'http://two.org']);
  link.look('b', 'http://two.org and more');
  expect(asked).toHaveLength(2);
});

it('goes with the text and comes back with the link', async () => {
  const { link, asked, answers } = page();
  link.look('a', 'http://one.org');
  answers.get('http://one.org')!();
  await settled();
  for (const [text, shown] of [
    ['', false],
    [' http://one.org', true],
    ['no link', false],
    ['http://one.org', true],
  ] as const) {
    link.look('a', text);
    expect(!!link.preview('a'), text).toBe(shown);
  }
  expect(asked).toHaveLength(1);
});

it('a sent link is not looked up again until the page begins anew', async () => {
  const { link, asked, answers } = page();
  link.look('a', 'http://one.org');
  link.drop('a');
  answers.get('http://one.org')!();
  await settled();
  expect(link.preview('a')).toBe(null);
  link.look('a', 'http://one.org');
  expect(asked).toHaveLength(1);
  link.reset();
  link.look('a', 'http://one.org');
  expect(asked).toHaveLength(2);
});
