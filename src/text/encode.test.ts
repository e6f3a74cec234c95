/*
 * Checks that texts survive the way to Base64 and back, that bad input gives null, and that quotes
 * are straightened.
 */
import { expect, it } from 'vitest';
import { fromBase64, straighten, toBase64 } from './encode.ts';

it('writes the Base64 of the UTF-8 bytes', () => {
  expect(toBase64('')).toBe('');
  expect(toBase64('काम é?>')).toBe(Buffer.from('काम é?>', 'utf8').toString('base64'));
});

// The byte order mark survives only because the decoder is told to ignore its special meaning.
it.each(['', ' ', 'one\r\ntwo', '😀👩‍👩‍👧', 'आशा', '\uFEFFmark', '\0', 'long '.repeat(200_000)])(
  'reads back what it wrote (%#)',
  text => {
    expect(fromBase64(toBase64(text))).toBe(text);
  },
);

it('sends half an emoji as a replacement character', () => {
  expect(fromBase64(toBase64('a\ud83d'))).toBe('a\ufffd');
});

// "/w==" is valid Base64, but its byte 0xFF is never UTF-8.
it.each(['a', 'abc==', '%%%%', '/w=='])('refuses %s', encoded => {
  expect(fromBase64(encoded)).toBeNull();
});

it('straightens every curly quote', () => {
  expect(straighten('‘a’ “b” ‘c’')).toBe(`'a' "b" 'c'`);
});
