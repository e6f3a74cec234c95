import type { MediaKind } from '../../records/media';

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

const LARGEST_MB = 500;

/** Why this can't be attached, in words for the member; null when it can. */
export function whyNot(kind: MediaKind, { size, type }: Blob): string | null {
  if (size === 0) return kind === 'audio' ? 'Nothing was recorded' : 'This file is empty';
  if (size > LARGEST_MB * 2 ** 20) return `Sorry, this is larger than ${LARGEST_MB} MB`;
  // Pictures, sound and films have ways of their own, which make them small and let them play.
  const fits = kind === 'file' ? !/image|audio|video/.test(type) : type.startsWith(`${kind}/`);
  return fits ? null : 'Invalid file format';
}
