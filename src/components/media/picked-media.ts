import type { MediaKind, SentAttachment } from '../../records/media';

/** What a member has attached to a text that isn't sent yet. Everything in it is already uploaded. */
export interface PickedMedia {
  readonly images: readonly SentAttachment[];
  readonly video: SentAttachment | null;
  readonly audio: SentAttachment | null;
  readonly file: SentAttachment | null;
}

export const NO_MEDIA: PickedMedia = { images: [], video: null, audio: null, file: null };

export function hasMedia({ images, video, audio, file }: PickedMedia): boolean {
  return images.length > 0 || !!video || !!audio || !!file;
}

const ORDER = {
  card: ['image', 'video', 'audio', 'file'],
  reply: ['video', 'audio', 'file', 'image'],
} as const satisfies Record<string, MediaKind[]>;

/** As the server expects it with a card, or with whatever is said under one. */
export function attachmentsOf(media: PickedMedia, order: keyof typeof ORDER): SentAttachment[] {
  return ORDER[order].flatMap(kind => {
    if (kind === 'image') return media.images;
    return media[kind] ?? [];
  });
}

/** A new pick takes the place of the former one of its kind. */
export function withPicked(media: PickedMedia, picked: SentAttachment[]): PickedMedia {
  const [first] = picked;
  if (!first) return media;
  return first.type === 'image' ? { ...media, images: picked } : { ...media, [first.type]: first };
}

export function withoutPicked(media: PickedMedia, removed: SentAttachment): PickedMedia {
  return removed.type === 'image'
    ? { ...media, images: media.images.filter(image => image !== removed) }
    : { ...media, [removed.type]: null };
}

/** What came back with an unsent text, beside what was picked since. Of a kind that stands there once, the newer one stays. */
export function joinedMedia(back: PickedMedia, { images, video, audio, file }: PickedMedia): PickedMedia {
  return {
    images: [...back.images, ...images],
    video: video ?? back.video,
    audio: audio ?? back.audio,
    file: file ?? back.file,
  };
}
