import { Refusal } from '../../device/refusal';
import { LARGEST_FILE, type MediaKind } from '../../records/media';

/** The ways to attach something, as the picker offers them. */
export type PickWay = 'photo' | 'video' | 'click' | 'shoot' | 'speak' | 'file';

export const KIND_OF: Record<PickWay, MediaKind> = {
  photo: 'image',
  video: 'video',
  click: 'image',
  shoot: 'video',
  speak: 'audio',
  file: 'file',
};

/** Photos that not every system knows as pictures. Sent as they are, they would tell where they were taken. */
const PHOTO_NAME = /\.(heic|heif|avif|dng|tiff?)$/i;

/** Why this can't be attached; null when it can. */
export function whyNot(kind: MediaKind, { name, size, type }: File): Refusal | null {
  if (size === 0) return new Refusal(kind === 'audio' ? 'no_sound' : 'empty_file');
  if (size > LARGEST_FILE * 2 ** 20) return new Refusal('too_large', LARGEST_FILE);
  // Pictures, sound and films have ways of their own, which make them small and let them play.
  const fits =
    kind === 'file' ? !/image|audio|video/.test(type) && !PHOTO_NAME.test(name) : type.startsWith(`${kind}/`);
  return fits ? null : new Refusal('wrong_format');
}
