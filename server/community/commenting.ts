/*
 * Stores a comment or a reply under a card and sends word of it. The whole work runs in a callback
 * given to storeOnce: attachments, text and link preview are brought into their stored form,
 * weighed against the member's limit, and only then inserted. Notices go out after the insert.
 */
import type { SentAttachment } from '../../src/records/media.ts';
import { LONGEST } from '../../src/text/lengths.ts';
import type { Database } from '../data/database.ts';
import { attachments, encodedDraft, withDefault } from '../http/fields.ts';
import { missing, refuse } from '../http/refusal.ts';
import type { Call } from '../http/route.ts';
import { storeAttachments } from './addresses.ts';
import { frame, weight } from './comments.ts';
import { linkPreviewFor } from './link-previews.ts';
import { storeText } from './mentions.ts';
import { notifyOfCard } from './notifications.ts';
import { sentShape, storeOnce } from './sending.ts';
import type { CardRow } from './visibility.ts';
import type { Viewer } from './viewer.ts';

export const commentShape = { ...sentShape, description: withDefault(encodedDraft, ''), attachments };

interface Written {
  description: string;
  attachments: SentAttachment[];
  request_id?: string;
}

/** What one member may write under one card, in bytes. Whoever opens it gets all of it. */
const mostUnderCard = 2 ** 20;

function refuseFlood(db: Database, { memberId }: Viewer, card: CardRow, texts: string[]): void {
  // Both signs of the member's id count, so changing between the two identities brings no new
  // room.
  const written = db.value<number>(
    `SELECT total(${weight}) FROM comments WHERE card_id = :card AND author_id IN (:member, -:member)`,
    { card: card.id, member: memberId },
  )!;
  // The new comment has no row yet, so its weight is added by hand. If 1,048,000 bytes are
  // written, 576 remain of 1,048,576; the frame takes 250 and leaves 326 for text, attachments and
  // preview.
  if (written + frame + Buffer.byteLength(texts.join('')) <= mostUnderCard) return;
  refuse({
    english: 'Sorry, you have written so much under this card that there is no room for more',
    hindi: 'माफ़ कीजिए, आप इस कार्ड के नीचे इतना लिख चुके हैं कि अब और जगह नहीं है',
  });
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
    // Attachments alone are enough, and so is text alone; only blanks without an attachment are
    // refused.
    if (!written.description.trim() && sent === '[]') missing('text');
    const description = storeText(db, viewer, written.description, LONGEST.comment);
    const link_preview = linkPreviewFor(written.description);
    // Takes the stored forms, because the query weighs earlier comments by theirs.
    refuseFlood(db, viewer, card, [description, sent, link_preview ?? '']);
    const id = db.insert('comments', {
      card_id: card.id,
      parent_id: answered?.id ?? null,
      author_id: viewer.identityId,
      description,
      attachments: sent,
      link_preview,
      created_at: Date.now(),
    });
    notifyOfCard(call, card, 'comment', { texts: [description], repliedTo: answered?.author_id });
    outbox.card(card.id);
    return id;
  });
}
