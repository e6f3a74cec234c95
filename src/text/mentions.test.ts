import { describe, expect, it } from 'vitest';
import {
  convertIdToText,
  convertTextToId,
  desChange,
  detectMentions,
  receivedForm,
  retype,
  segments,
  sentTitle,
  selectName,
} from './mentions.ts';
import type { Draft, PickedMember } from './mentions.ts';

const ann = { id: '17', name: 'Ann Lee' };
const raj = { id: '23', name: 'Raj' };
const otherRaj = { id: '24', name: 'Raj' };

const draft = (text: string, ...picks: (PickedMember | null)[]): Draft => ({ text, picks });

describe('typing', () => {
  it.each([
    { what: 'text before a mention', from: draft('@[Raj]', raj), text: 'Hi @[Raj]', caret: 3, picks: [raj] },
    { what: 'text behind a mention', from: draft('@[Raj]', raj), text: '@[Raj] hi', caret: 9, picks: [raj] },
    { what: 'an "@" right before a mention', from: draft('@[Raj]', raj), text: '@@[Raj]', caret: 1, picks: [raj] },
    {
      what: 'text between mentions',
      from: draft('@[Ann Lee]@[Raj]', ann, raj),
      text: '@[Ann Lee] @[Raj]',
      caret: 11,
      picks: [ann, raj],
    },
    {
      what: 'the first of two members of one name gone',
      from: draft('@[Raj]@[Raj]', raj, otherRaj),
      text: '@[Raj]',
      caret: 0,
      picks: [otherRaj],
    },
    {
      what: 'the second of two members of one name gone',
      from: draft('@[Raj]@[Raj]', raj, otherRaj),
      text: '@[Raj]',
      caret: 6,
      picks: [raj],
    },
    { what: 'a mention typed by hand', from: draft('@', null), text: '@[', caret: 2, picks: [null] },
    {
      what: 'everything replaced by the like',
      from: draft('x @[Raj] y', raj),
      text: '@[Raj]',
      caret: 6,
      picks: [null],
    },
    { what: 'a letter of the name gone', from: draft('a @[Raj] b', raj), text: 'a @[Rj] b', caret: 5, picks: [raj] },
    { what: 'the field emptied', from: draft('@[Raj]', raj), text: '', caret: 0, picks: [] },
    { what: 'emoji around a mention', from: draft('😀@[Raj]😀', raj), text: '😀😁@[Raj]😀', caret: 4, picks: [raj] },
  ])('$what', ({ from, text, caret, picks }) => {
    expect(retype(from, text, caret)).toEqual({ text, picks });
  });

  it('gives a name back its member when the letter is typed again', () => {
    const shortened = retype(draft('@[Raj]', raj), '@[Ra]', 4);
    expect(convertTextToId(shortened)).toBe('@[Ra]');
    expect(convertTextToId(retype(shortened, '@[Raj]', 5))).toBe('@[23]');
  });

  it.each([
    ['@', undefined, ''],
    ['hi @an', undefined, 'an'],
    ['see @an@b', undefined, 'an'],
    ['first\n@an', undefined, 'an'],
    ['hi @an there', 6, 'an'],
    ['hi @ann', 5, 'a'],
    ['a@b', undefined, null],
    ['(@ann', undefined, null],
    ['@ann ', undefined, null],
    ['@[Raj],', undefined, null],
    ['', undefined, null],
  ])('finds the name being typed in "%s" (caret %s)', (text, caret, query) => {
    expect(detectMentions(text, caret)?.query ?? null).toBe(query);
  });

  it('answers at once for a long text without blanks', () => {
    const start = performance.now();
    expect(detectMentions('a'.repeat(200_000) + ' ')).toBeNull();
    expect(detectMentions('@' + 'a'.repeat(200_000))?.query).toHaveLength(200_000);
    expect(performance.now() - start).toBeLessThan(1000);
  });

  it('puts the picked member in place of the word and keeps the others', () => {
    expect(selectName(draft('hi @an there'), 6, ann)).toEqual({ draft: draft('hi @[Ann Lee] there', ann), caret: 13 });
    expect(selectName(draft('@[Raj] @r @[Raj]', raj, otherRaj), 9, ann)).toEqual({
      draft: draft('@[Raj] @[Ann Lee] @[Raj]', raj, ann, otherRaj),
      caret: 17,
    });
  });
});

describe('sending', () => {
  it.each([
    [draft('Thanks @[Ann Lee] and @[Raj]!', ann, raj), 'Thanks @[17] and @[23]!'],
    [draft('Hi\n(@[Ann Lee])\n@[Raj]: yes', ann, raj), 'Hi\n(@[17])\n@[23]: yes'],
    [draft('@[Raj]@[Raj]', raj, otherRaj), '@[23]@[24]'],
    [draft('hi @[Ann Le]', ann), 'hi @[Ann Le]'],
    [draft('@[Raj] typed by hand', null), '@[Raj] typed by hand'],
    [draft('hello @everyone'), 'hello @everyone'],
    [draft('meet @ 5pm'), 'meet @ 5pm'],
    [draft('a@b.c'), 'a@b.c'],
    [draft('hi @[A] @[B]]', { id: '5', name: 'A] @[B]' }, null), 'hi @[5]'],
  ])('%o', (typed, sent) => {
    expect(convertTextToId(typed)).toBe(sent);
  });

  it.each([
    [draft('@[Ann Lee] see this', ann), ' @[17] see this'],
    [draft('x@[Raj]', raj), 'x @[23]'],
    [draft('Thanks @[Ann Lee],@[Raj]', ann, raj), 'Thanks @[17],@[23]'],
  ])('sets mentions in the title of a card off: %o', (typed, sent) => {
    expect(sentTitle(typed)).toBe(sent);
  });
});

describe('received texts', () => {
  const names = [
    'Ann Lee',
    'Anna "Ace" O\'Neil',
    'back\\slash',
    'आशा',
    '😀',
    '100% Ann',
    '50%25',
    'A, {B}',
    'A\nB',
    '',
  ];

  it.each(names)('brings back the name "%s" as it was', name => {
    const text = `Hi ${receivedForm({ id: '17', name })}, welcome`;
    expect(desChange(text)).toBe(`Hi @${name}, welcome`);
    expect(segments(text)).toEqual([
      { kind: 'text', text: 'Hi ' },
      { kind: 'mention', id: '17', name },
      { kind: 'text', text: ', welcome' },
    ]);
  });

  it.each([
    '{"id":"17","name":"Ann"}',
    '{"name": "Ann", "id": "17"}',
    '{"id": 17, "name": "Ann"}',
    '{ "id": "17", "name": "Ann"}',
    '{"id": "17", "name": "Ann"',
    '{braces} and {{more}}',
    '<b onclick="x()">bold</b> & <script>alert(1)</script>',
    'one\r\ntwo\n\nthree',
  ])('leaves %j as it is', text => {
    expect(segments(text)).toEqual([{ kind: 'text', text }]);
    expect(desChange(text)).toBe(text);
    expect(convertIdToText(text)).toEqual({ text, picks: [] });
  });

  it('shows a name that cannot be decoded as it came', () => {
    expect(desChange('{"id": "1", "name": "100% Ann"}')).toBe('@100% Ann');
    expect(desChange('{"id": "1", "name": "C:\\x"}')).toBe('@C:\\x');
  });

  it('turns back into what was received when nothing is edited', () => {
    const full = { id: '25', name: '100% Ann' };
    const received = `${receivedForm(ann)} met ${receivedForm(raj)}, ${receivedForm(otherRaj)} and ${receivedForm(full)}, @[nobody]`;
    const editing = convertIdToText(received);
    expect(editing).toEqual(
      draft('@[Ann Lee] met @[Raj], @[Raj] and @[100% Ann], @[nobody]', ann, raj, otherRaj, full, null),
    );
    expect(convertTextToId(editing)).toBe('@[17] met @[23], @[24] and @[25], @[nobody]');
  });

  it.each([
    [
      'www.x.yz, hi',
      [
        { kind: 'link', text: 'www.x.yz,', href: 'http://www.x.yz' },
        { kind: 'text', text: ' hi' },
      ],
    ],
    [
      'see(https://a.bc/?q=1,2,,',
      [
        { kind: 'text', text: 'see(' },
        { kind: 'link', text: 'https://a.bc/?q=1,2,,', href: 'https://a.bc/?q=1,2,' },
      ],
    ],
    [
      'http://a.bc\nhttp://d.ef',
      [
        { kind: 'link', text: 'http://a.bc', href: 'http://a.bc' },
        { kind: 'text', text: '\n' },
        { kind: 'link', text: 'http://d.ef', href: 'http://d.ef' },
      ],
    ],
    ['javascript:alert(1) HTTP://A.BC', [{ kind: 'text', text: 'javascript:alert(1) HTTP://A.BC' }]],
    ['Https://a.bc', [{ kind: 'link', text: 'Https://a.bc', href: 'Https://a.bc' }]],
    ['Www.a.bc', [{ kind: 'link', text: 'Www.a.bc', href: 'http://Www.a.bc' }]],
  ])('finds the links of %j', (text, expected) => {
    expect(segments(text)).toEqual(expected);
  });

  it('has nothing to show for an absent text', () => {
    expect(segments(undefined)).toEqual([]);
    expect(segments('')).toEqual([]);
  });

  it('reads many mentions and unfinished ones quickly', () => {
    const start = performance.now();
    expect(segments(receivedForm(ann).repeat(5000))).toHaveLength(5000);
    expect(segments('{"id": "'.repeat(50_000))).toHaveLength(1);
    expect(segments('{"id": "1", "name": "' + '\\"'.repeat(100_000))).toHaveLength(1);
    expect(performance.now() - start).toBeLessThan(2000);
  });
});
