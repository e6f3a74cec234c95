import type { SentAttachment } from '../../src/records/media.ts';
import { LONGEST } from '../../src/text/lengths.ts';
import { attachments, encodedDraft, withDefault } from '../http/fields.ts';
import { refuse } from '../http/refusal.ts';
import type { Call } from '../http/route.ts';
import { storeAttachments } from './addresses.ts';
import { linkPreviewFor } from './link-previews.ts';
import { storeText } from './mentions.ts';
import { notifyOfCard } from './notifications.ts';
import { sentShape, storeOnce } from './sending.ts';
import type { CardRow } from './visibility.ts';

export const commentShape = { ...sentShape, description: withDefault(encodedDraft, ''), attachments };

interface Written {
  description: string;
  attachments: SentAttachment[];
  request_id?: string;
}

/** Adds a comment to a card, or a reply to one of its comments; returns its id. */
export function addComment(
  call: Pick<Call, 'db' | 'viewer' | 'outbox'>,
  card: CardRow,
  written: Written,
  answered?: { id: number; author_id: number },
): number {
  const { db, viewer, outbox } = call;
  return storeOnce(call, 'comment', written, () => {
    const sent = storeAttachments(db, viewer, written.attachments);
    if (!written.description.trim() && sent === '[]')
      refuse({ english: 'Please write something first', hindi: 'कृपया पहले कुछ लिखें' });
    const description = storeText(db, viewer, written.description, LONGEST.comment);
    const id = db.insert('comments', {
      card_id: card.id,
      parent_id: answered?.id ?? null,
      author_id: viewer.identityId,
      description,
      attachments: sent,
      link_preview: linkPreviewFor(written.description),
      created_at: Date.now(),
    });
    notifyOfCard(call, card, 'comment', { texts: [description], repliedTo: answered?.author_id });
    outbox.card(card.id);
    return id;
  });
}
