interface PictureHead {
  type: 'jpeg' | 'png' | 'gif' | 'webp';
  width: number;
  height: number;
}

/** What the bytes are, whatever the sender calls them. Undefined for what is no picture, or breaks off before its size. */
export function readPictureHead(bytes: Buffer): PictureHead | undefined {
  const start = bytes.toString('latin1', 0, 16);
  try {
    if (start.startsWith('\xff\xd8\xff')) return { type: 'jpeg', ...jpegSize(bytes) };
    if (start.startsWith('\x89PNG\r\n\x1a\n')) {
      return { type: 'png', width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20) };
    }
    if (/^GIF8[79]a/.test(start)) return { type: 'gif', ...gifSize(bytes) };
    if (/^RIFF[^]{4}WEBP/.test(start)) return { type: 'webp', ...webpSize(bytes, start.slice(12)) };
  } catch (error) {
    // Node's own for a place behind the end.
    if (!(error instanceof RangeError)) throw error;
  }
  return undefined;
}

/** Photos put descriptions, small previews and colour tables before the segment that says how large they are. */
function jpegSize(bytes: Buffer) {
  for (let at = 2; ; at += 2 + bytes.readUInt16BE(at + 2)) {
    while (bytes.readUInt8(at + 1) === 0xff) at++;
    const segment = bytes.readUInt8(at + 1);
    const isFrame = segment >= 0xc0 && segment <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(segment);
    if (isFrame) return { height: bytes.readUInt16BE(at + 5), width: bytes.readUInt16BE(at + 7) };
  }
}

/** Browsers make room for the first frame too, if it is larger than the picture says. */
function gifSize(bytes: Buffer) {
  const colours = (flags: number) => (flags & 0x80 ? 3 * 2 ** ((flags & 7) + 1) : 0);
  let at = 13 + colours(bytes.readUInt8(10));
  while (bytes.readUInt8(at) === 0x21) {
    at += 2;
    while (bytes.readUInt8(at)) at += 1 + bytes.readUInt8(at);
    at++;
  }
  const [left, top, width, height] = [1, 3, 5, 7].map(place => bytes.readUInt16LE(at + place));
  return {
    width: Math.max(bytes.readUInt16LE(6), left + width),
    height: Math.max(bytes.readUInt16LE(8), top + height),
  };
}

function webpSize(bytes: Buffer, form: string) {
  if (form === 'VP8X') return { width: 1 + bytes.readUIntLE(24, 3), height: 1 + bytes.readUIntLE(27, 3) };
  if (form === 'VP8 ') return { width: bytes.readUInt16LE(26) & 0x3fff, height: bytes.readUInt16LE(28) & 0x3fff };
  const sides = bytes.readUInt32LE(21);
  return { width: 1 + (sides & 0x3fff), height: 1 + ((sides >> 14) & 0x3fff) };
}
