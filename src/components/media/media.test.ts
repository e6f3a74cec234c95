/*
 * Checks how picks are put into, taken out of and listed from a box of attachments, and which
 * files are refused for which kind. The box cases share one filled box; the functions answer with
 * new objects instead of changing it, so no case depends on another.
 */
import { describe, expect, it } from 'vitest';
import type { MediaKind, SentAttachment } from '../../records/media';
import { whyNot } from './media-rules';
import { attachmentsOf, NO_MEDIA, withoutPicked, withPicked } from './picked-media';

const sent = (type: SentAttachment['type'], url: string): SentAttachment => ({ type, url, name: url });
const [one, two] = [sent('image', '1'), sent('image', '2')];
const [film, song, plan] = [sent('video', 'v'), sent('audio', 'a'), sent('file', 'f')];

describe('what a box holds', () => {
  // Each inner list is one pick. Both images have to come in together, because a second pick of
  // images would replace the first.
  const full = [[one, two], [film], [song], [plan]].reduce(withPicked, NO_MEDIA);

  it('adds up the kinds and replaces what is of the same kind', () => {
    expect(withPicked(full, [two]).images).toEqual([two]);
    expect(withPicked(full, [sent('video', 'w')])).toEqual({ ...full, video: sent('video', 'w') });
    expect(withPicked(full, [])).toBe(full);
  });

  it('gives up exactly what is removed', () => {
    // Images are compared by identity: a copy of `one` with the same url would stay in the box.
    expect(withoutPicked(full, one)).toEqual({ ...full, images: [two] });
    expect(withoutPicked(full, plan)).toEqual({ ...full, file: null });
  });

  it('goes out in the order of cards or of answers', () => {
    expect(attachmentsOf(full, 'card')).toEqual([one, two, film, song, plan]);
    expect(attachmentsOf(full, 'reply')).toEqual([film, song, plan, one, two]);
  });
});

// The size limit is inclusive: 500 * 2 ** 20 bytes pass, one more is refused.
it.each<[MediaKind, string, number, string?, string?]>([
  ['image', 'image/heic', 1, undefined],
  ['image', 'text/plain', 1, 'wrong_format'],
  ['video', '', 1, 'wrong_format'],
  ['video', 'video/mp4', 0, 'empty_file'],
  ['video', 'video/mp4', 500 * 2 ** 20, undefined],
  ['video', 'video/mp4', 500 * 2 ** 20 + 1, 'too_large'],
  ['audio', 'audio/webm', 0, 'no_sound'],
  ['file', '', 1, undefined],
  ['file', 'application/pdf', 1, undefined],
  ['file', 'application/x-video-list', 1, 'wrong_format'],
  ['file', '', 1, 'wrong_format', 'IMG_1.HEIC'],
])('as %s, "%s" of %d bytes: %s', (kind, type, size, reason, name = 'name') => {
  expect(whyNot(kind, { name, type, size } as File)?.reason).toBe(reason);
});
