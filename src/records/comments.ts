import type { Id, UtcTime } from './common.ts';
import type { Attachment, LinkPreview } from './media.ts';
import type { MemberSummary } from './members.ts';

export interface Reply {
  id: Id;
  user: MemberSummary;
  /** Empty or a single blank when there are only attachments. */
  description: string;
  created_at: UtcTime;
  likes: number;
  dislikes: number;
  link_preview: LinkPreview | null;
  attachments: Attachment[];
}

export interface Comment extends Reply {
  replies: Reply[];
}
