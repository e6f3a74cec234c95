const lines = {
  image: 'Posted a image',
  video: 'Posted a video',
  audio: 'Voice message',
  file: 'Posted a file',
} as const;

type Kind = keyof typeof lines;

interface Entry {
  /** Chat messages have none: their attachments alone decide. */
  description?: string;
  attachments?: { attachment_type: string }[];
}

/** What a preview says in place of the text when a comment or message holds only attachments. */
export function scrollCommentDesp(entry?: Entry | null): { kind: Kind; text: string } | null {
  const kind = entry?.attachments?.[0]?.attachment_type;
  const hasText = !!entry?.description && entry.description !== ' ';
  if (hasText || !kind || !Object.hasOwn(lines, kind)) return null;
  return { kind: kind as Kind, text: lines[kind as Kind] };
}
