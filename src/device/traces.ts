// Photos, films and animations say more than one sees: where they were taken, with which phone, by whom.

/** Boxes of a film that say where, when, with what and by whom it was made. A player needs none of them. */
const TELLING = ['udta', 'meta', 'uuid'];
const HOLDERS = ['moov', 'trak'];

const GIF_FRAME = 0x2c;
const GIF_END = 0x3b;

interface Trace {
  /** Of the box's name; what it says follows at `text`. */
  name: number;
  text: number;
  end: number;
}

/**
 * A film without the place and the phone that it was taken with. Such boxes are emptied where they stand, since the
 * film's index counts bytes from its beginning. Only their heads are read: films are too large for a phone's memory.
 */
export async function filmWithoutTraces(film: Blob): Promise<Blob> {
  const pieces: BlobPart[] = [];
  let done = 0;
  for (const { name, text, end } of await findTraces(film, 0, film.size)) {
    pieces.push(film.slice(done, name), 'free', film.slice(name + 4, text), new Uint8Array(end - text));
    done = end;
  }
  return new Blob([...pieces, film.slice(done)], { type: film.type });
}

/** Each box begins with its length and its name. What isn't made of boxes has none to find. */
async function findTraces(film: Blob, from: number, to: number): Promise<Trace[]> {
  const found: Trace[] = [];
  for (let start = from; start + 8 <= to;) {
    const head = new DataView(await film.slice(start, start + 16).arrayBuffer());
    const length = head.getUint32(0);
    const name = String.fromCharCode(...new Uint8Array(head.buffer, 4, 4));
    // 1: a longer number follows the name; 0: the box goes on to the end.
    const isLong = length === 1 && head.byteLength === 16;
    const text = start + (isLong ? 16 : 8);
    const end = isLong ? start + Number(head.getBigUint64(8)) : length ? start + length : to;
    if (end < text || end > to) break;
    if (TELLING.includes(name)) found.push({ name: start + 4, text, end });
    else if (HOLDERS.includes(name)) found.push(...(await findTraces(film, text, end)));
    start = end;
  }
  return found;
}

/** An animated picture as its frames, their timing and its repetition; comments and descriptions stay behind. */
export async function animationWithoutTraces(gif: Blob): Promise<Blob> {
  const bytes = new Uint8Array(await gif.arrayBuffer());
  const paletteSize = (flags = 0) => (flags & 0x80 ? 3 * 2 ** ((flags & 7) + 1) : 0);
  let place = 13 + paletteSize(bytes[10]);
  const kept: BlobPart[] = [bytes.subarray(0, place)];
  while (place < bytes.length && bytes[place] !== GIF_END) {
    const start = place;
    const isFrame = bytes[start] === GIF_FRAME;
    place += isFrame ? 11 + paletteSize(bytes[start + 9]) : 2;
    // What a part holds comes in pieces, each with its length in front; an empty one ends it.
    while (bytes[place]) place += bytes[place]! + 1;
    place++;
    const isTiming = bytes[start + 1] === 0xf9;
    const isRepetition = String.fromCharCode(...bytes.subarray(start + 3, start + 11)) === 'NETSCAPE';
    if (isFrame || isTiming || isRepetition) kept.push(bytes.subarray(start, place));
  }
  return new Blob([...kept, Uint8Array.of(GIF_END)], { type: gif.type });
}
