/*
 * Checks which line replaces the text of an entry that holds only attachments, and when there is
 * none.
 */
import { expect, it } from 'vitest';
import { scrollCommentDesp } from './attachment-line.ts';

const image = { attachment_type: 'image' };
const video = { attachment_type: 'video' };

// The first attachment decides, and a `message` doesn't count as text. "toString" exists on every
// plain object, so only a check for own keys refuses it.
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
