/*
 * Builds small films and GIFs as strings, one letter per byte, and compares them with what comes
 * back. A film must keep its length: a box that tells the place becomes a `free` box of the same
 * size, filled with zeros. From an animation such blocks are cut out, so it gets shorter.
 */
import { expect, it } from 'vitest';
import { animationWithoutTraces, filmWithoutTraces } from './traces';

const SECRET = '+12.9716+077.5946/';

/** Letters stand for bytes. */
const number = (value: number) => String.fromCharCode(0, 0, value >> 8, value & 0xff);
/**
 * The size counts itself and the name, four bytes each: with the 18 letters of `SECRET` it is 26.
 */
const box = (name: string, ...content: string[]) => number(8 + content.join('').length) + name + content.join('');
/**
 * Size 1 says that the real size follows the name in eight bytes, so the head takes 16.
 */
const longBox = (name: string, content: string) =>
  `${number(1)}${name}${number(0)}${number(16 + content.length)}${content}`;
/**
 * Size 0 reaches to the end of the file, so this box must come last.
 */
const endless = (name: string, content: string) => number(0) + name + content;

const file = (text: string) => new Blob([Uint8Array.from(text, letter => letter.charCodeAt(0))], { type: 'video/mp4' });
const read = async (blob: Blob) => String.fromCharCode(...new Uint8Array(await blob.arrayBuffer()));

// The `udta` within `mdat` is content, not a box, and has to stay.
it.each([
  {
    film: 'a film',
    whole:
      box('ftyp', 'mp42') + box('mdat', 'udta') + box('moov', box('trak', box('tkhd', 'way up'), box('udta', SECRET))),
    bare:
      box('ftyp', 'mp42') +
      box('mdat', 'udta') +
      box('moov', box('trak', box('tkhd', 'way up'), box('free', '\0'.repeat(18)))),
  },
  {
    film: 'an unusual one',
    whole: longBox('moov', longBox('meta', SECRET) + box('uuid', SECRET)) + endless('meta', SECRET),
    bare:
      longBox('moov', longBox('free', '\0'.repeat(18)) + box('free', '\0'.repeat(18))) +
      endless('free', '\0'.repeat(18)),
  },
  { film: 'another kind of film', whole: `\x1a\x45\xdf\xa3 moov ${SECRET}`, bare: `\x1a\x45\xdf\xa3 moov ${SECRET}` },
  { film: 'a torn one', whole: box('moov', box('mvhd')).slice(0, -3), bare: box('moov', box('mvhd')).slice(0, -3) },
])('$film keeps every byte in its place, but none that tells where it was taken', async ({ whole, bare }) => {
  const result = await filmWithoutTraces(file(whole));
  expect(await read(result)).toBe(bare);
  expect(result.type).toBe('video/mp4');
});

it('an animation keeps its frames, their timing and its repetition alone', async () => {
  const head = `GIF89a\x01\0\x01\0\x80\0\0${'\0'.repeat(6)}`;
  const timing = '!\xf9\x04\0\x0a\0\0\0';
  const repetition = '!\xff\x0bNETSCAPE2.0\x03\x01\0\0\0';
  const frame = ',\0\0\0\0\x01\0\x01\0\0\x02\x02D\x01\0';
  const framePalette = `,\0\0\0\0\x01\0\x01\0\x80${'\x07'.repeat(6)}\x02\x02D\x01\0`;
  const comment = `!\xfe${String.fromCharCode(SECRET.length)}${SECRET}\0`;
  const description = `!\xff\x0bXMP DataXMP${String.fromCharCode(SECRET.length)}${SECRET}\0`;
  // What stands behind the closing `;` has to go as well.
  const whole = head + comment + repetition + timing + frame + description + timing + framePalette + ';' + SECRET;
  const bare = head + repetition + timing + frame + timing + framePalette + ';';
  expect(await read(await animationWithoutTraces(file(whole)))).toBe(bare);
});
