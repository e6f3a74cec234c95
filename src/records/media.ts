import type { ImageRef } from './common.ts';

/** The largest file that members can send, in megabytes. */
export const LARGEST_FILE = 500;

export type MediaKind = 'image' | 'video' | 'audio' | 'file';

export interface Attachment {
  attachment_type: MediaKind;
  url: string;
  name: string;
}

/** The same on its way to the server, which calls the kind `type`. */
export interface SentAttachment {
  type: MediaKind;
  url: string;
  /** "name_image", "name_video" or "name_audio"; a file keeps its own name. */
  name: string;
}

/** The preview kept with a card, comment or message. */
export interface LinkPreview {
  title: string;
  description: string;
  image: ImageRef;
  /** Address of the site. */
  source: string;
  url: string | null;
}

/** The preview of an address that is still being typed. */
export interface UrlPreviewResult {
  title: string;
  description: string;
  /** An address, or empty. */
  image: string;
  domain: string;
  url: string;
}
