/*
 * Checks the small text helpers one by one, as tables of input and expected result: ids, Base64,
 * tags and the line for attachments. The helpers are called directly, and no case depends on
 * another.
 */
import { describe, expect, it } from 'vitest';
import { scrollCommentDesp } from './attachment-line.ts';
import { fromBase64, straighten, toBase64 } from './encode.ts';
import { baseId, sameMember } from './ids.ts';
import { bareTag, committedTags, isTagged } from './tags.ts';

describe('ids', () => {
  it.each([
    ['17', '17'],
    ['17_a', '17'],
    ['17_a_b', '17'],
    ['_x', '_x'],
    ['_x_y', '_x_y'],
    [undefined, ''],
  ])('%s belongs to "%s"', (id, member) => {
    expect(baseId(id)).toBe(member);
  });

  // Two missing ids are not the same member, although both have the base `''`. Ids that begin with
  // an underscore have no shared base, so `_x` and `_y` differ.
  it.each([
    ['5', '5_a', true],
    ['5', '50', false],
    ['_x', '_y', false],
    ['', '', false],
    [undefined, undefined, false],
  ])('%s and %s: %s', (a, b, same) => {
    expect(sameMember(a, b)).toBe(same);
  });
});

describe('encoding', () => {
  it('writes the Base64 of the UTF-8 bytes', () => {
    expect(toBase64('')).toBe('');
    expect(toBase64('काम é?>')).toBe(Buffer.from('काम é?>', 'utf8').toString('base64'));
  });

  // The name shows the case's number (`%#`) because the last text has a million characters. The
  // byte order mark must survive, though a `TextDecoder` drops it by default.
  it.each(['', ' ', 'one\r\ntwo', '😀👩‍👩‍👧', 'आशा', '\uFEFFmark', '\0', 'long '.repeat(200_000)])(
    'reads back what it wrote (%#)',
    text => {
      expect(fromBase64(toBase64(text))).toBe(text);
    },
  );

  // UTF-8 can't hold a lone surrogate, so this is one text that doesn't come back as it was.
  it('sends half an emoji as a replacement character', () => {
    expect(fromBase64(toBase64('a\ud83d'))).toBe('a\ufffd');
  });

  // Unreadable input gives null and doesn't throw. `/w==` is well-formed Base64, but its byte is
  // no UTF-8 text.
  it.each(['a', 'abc==', '%%%%', '/w=='])('refuses %s', encoded => {
    expect(fromBase64(encoded)).toBeNull();
  });

  it('straightens every curly quote', () => {
    expect(straighten('‘a’ “b” ‘c’')).toBe(`'a' "b" 'c'`);
  });
});

describe('tags', () => {
  it.each([
    ['Lunch #food', true],
    ['##ab', true],
    ['a#b', true],
    ['#1 #ok', false],
    ['# food', false],
    ['no tag', false],
    ['', false],
  ])('a title "%s" is tagged: %s', (title, tagged) => {
    expect(isTagged(title)).toBe(tagged);
  });

  it.each([
    ['#trav', 'trav'],
    ['trav', 'trav'],
    ['#a#b', 'a'],
    ['##ab', ''],
    ['c#', 'c#'],
  ])('"%s" asks for "%s"', (typed, tag) => {
    expect(bareTag(typed)).toBe(tag);
  });

  it.each([
    ['#travel ', ['travel']],
    ['why? ', ['why']],
    ['art,music', ['art']],
    ['ab cd ', ['ab cd']],
    ['ab cd,ef', ['ab cd,ef', 'ab cd']],
    ['काम ', ['काम']],
    ['a ', []],
    ['trav', null],
    [' ab cd', null],
    [',ab', null],
    ['##ab ', null],
    ['', null],
  ])('"%s" completes %j', (typed, tags) => {
    expect(committedTags(typed)).toEqual(tags);
  });
});

describe('line of an entry that holds only attachments', () => {
  const image = { attachment_type: 'image' };
  const video = { attachment_type: 'video' };

  // The first attachment decides, so a video before an image gives the video's line. A blank
  // description counts as none, while a `message` doesn't prevent the line. The type `toString`
  // guards against a lookup that finds what every object inherits.
  it.each([
    [
      { description: ' ', attachments: [video, image] },
      { kind: 'video', text: 'Posted a video' },
    ],
    [
      { description: '', attachments: [{ attachment_type: 'audio' }] },
      { kind: 'audio', text: 'Voice message' },
    ],
    [
      { message: 'hi', attachments: [image] },
      { kind: 'image', text: 'Posted a image' },
    ],
    [{ description: 'ok', attachments: [video] }, null],
    [{ description: ' ', attachments: [] }, null],
    [{ description: ' ', attachments: [{ attachment_type: 'toString' }] }, null],
    [undefined, null],
  ])('%o: %o', (entry, line) => {
    expect(scrollCommentDesp(entry)).toEqual(line);
  });
});
