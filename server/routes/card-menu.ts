/*
 * Carries out what a member does to a single card: editing, deleting, hiding, reporting, pinning
 * and counting shares. The card is resolved for the viewer first, and editing and deleting also
 * require that one of the viewer's identities wrote it. Edits, pins and shares then go into the
 * outbox as changes of the card. Deletion only sets a time on the row, and hiding is noted per
 * member, so neither removes a card from the table.
 */
import { LONGEST } from '../../src/text/lengths.ts';
import { indexCard } from '../community/card-search.ts';
import { cardOfEntry } from '../community/cards.ts';
import { linkPreviewFor } from '../community/link-previews.ts';
import { storeText } from '../community/mentions.ts';
import { notifyMentioned } from '../community/notifications.ts';
import { People } from '../community/people.ts';
import { tellOperator } from '../community/requests.ts';
import { notTheAuthor, sameWords } from '../community/sharing.ts';
import { findCard, isOwn, rowId } from '../community/visibility.ts';
import type { CardRow } from '../community/visibility.ts';
import { findLedZone } from '../community/zone-rights.ts';
import { encodedDraft, line, oneOf } from '../http/fields.ts';
import { missing, notAllowed, notFound, wordsIn } from '../http/refusal.ts';
import { post } from '../http/route.ts';
import type { Call } from '../http/route.ts';

/**
 * The channel is only checked against these values. It is not stored, and all channels raise the
 * same counter.
 */
const channels = ['internal_share', 'email', 'whatsapp', 'twitter', 'facebook', 'instagram'] as const;

/** What the "more" menu of a card offers, and the count of its shares. */
export const cardMenuRoutes = [
  post('/story/:id/edit', { body: { title: encodedDraft, description: encodedDraft } }, call => {
    const { db, viewer, outbox, body } = call;
    const card = findOwnCard(call);
    if (!body.title.trim()) missing('title');
    // Both texts are brought into their stored form first, because card.title, with which the new
    // title is compared below, comes from the table in that form.
    const title = storeText(db, viewer, body.title, LONGEST.card);
    const description = storeText(db, viewer, body.description, LONGEST.card);
    // Only a changed title leads to the question who wrote first.
    if (!sameWords(card.title, title) && !wroteFirst(call, card)) {
      notAllowed(notTheAuthor);
    }
    // A showcase keeps the preview of what it shows.
    const link_preview =
      card.type === 'Story.Article' ? card.link_preview : linkPreviewFor(body.title, body.description);
    db.run('UPDATE cards SET title = ?, description = ?, link_preview = ? WHERE id = ?', [
      title,
      description,
      link_preview,
      card.id,
    ]);
    // Has to follow the update: it gets nothing but the id, so the new words must be in the row by
    // now.
    indexCard(db, card.id);
    // The other identity may have edited the card. Its name beside it would tell whose mask wrote it.
    const author = { ...viewer, identityId: card.author_id, masked: card.author_id < 0 };
    // The card was read before the update and still holds the old texts. Passing them along lets a
    // mention that was there before be told from a new one.
    notifyMentioned({ ...call, viewer: author }, card, [title, description], [card.title, card.description]);
    outbox.card(card.id);
    return {
      message: wordsIn({ english: 'Your card is updated', hindi: 'आपका कार्ड अपडेट हो गया है' }, viewer.language),
    };
  }),

  post('/story/:id/delete', {}, call => {
    const card = findOwnCard(call);
    // The row stays, and the next route relies on that to recognise an entry whose card is
    // deleted.
    call.db.run('UPDATE cards SET deleted_at = ? WHERE id = ?', [Date.now(), card.id]);
  }),

  post('/feed/:entry/delete', {}, ({ db, viewer, params }) => {
    const card = cardOfEntry(viewer, params.entry);
    // What its author has deleted is out of the feed already.
    if (!db.value('SELECT 1 FROM cards WHERE id = ? AND deleted_at IS NOT NULL', [rowId(card)])) {
      // Without the check above, findCard would refuse a deleted card and removing its entry would
      // fail.
      hide(db, viewer, findCard(db, viewer, card));
    }
  }),

  post('/story/:id/report/abuse', {}, call => {
    const { db, viewer, params } = call;
    const card = findCard(db, viewer, params.id);
    const report = [card.id, viewer.memberId, Date.now()];
    // A second report by the same member inserts nothing, so changes is 0 and the operator is not
    // told again. The card is hidden in either case.
    if (db.run('INSERT OR IGNORE INTO abuse_reports VALUES (?, ?, ?)', report).changes) {
      const people = new People(db, viewer);
      const title = people.plainText(card.title).slice(0, LONGEST.line);
      tellOperator(call, `reports card ${card.id} by ${people.nameOf(card.author_id)}: ${title}`);
    }
    hide(db, viewer, card);
  }),

  post('/story/:id/pincard/toggle', { body: { zone_id: line } }, ({ db, viewer, outbox, params, body }) => {
    // The right to lead the zone is checked before the card, so a plain member is refused whatever
    // card they name.
    const zone = findLedZone(db, viewer, body.zone_id);
    const card = findCard(db, viewer, params.id);
    if (card.zone_id !== zone.id) notFound('card');
    const pinned = db.value<number | null>('SELECT pinned_card_id FROM zones WHERE id = ?', [zone.id]) ?? null;
    const unpin = pinned === card.id;
    // With card 5 pinned, toggling card 7 stores 7 and announces both cards, since 5 has lost its
    // pin. Toggling 7 again stores null and announces only 7. A zone has one column for this, so
    // it cannot hold two pins.
    db.run('UPDATE zones SET pinned_card_id = ? WHERE id = ?', [unpin ? null : card.id, zone.id]);
    if (pinned !== null && !unpin) outbox.card(pinned);
    outbox.card(card.id);
    outbox.zone(zone.id);
    const message = unpin
      ? { english: 'The card is no longer pinned', hindi: 'कार्ड अब पिन नहीं है' }
      : { english: 'The card is pinned to the top of the zone', hindi: 'कार्ड ज़ोन में सबसे ऊपर पिन हो गया है' };
    return { message: wordsIn(message, viewer.language) };
  }),

  post('/story/:id/share/count/increment', { body: { channel: oneOf(...channels) } }, call => {
    const card = findCard(call.db, call.viewer, call.params.id);
    // Adding within the statement keeps two shares at the same moment from overwriting each
    // other's count.
    call.db.run('UPDATE cards SET shares = shares + 1 WHERE id = ?', [card.id]);
    call.outbox.card(card.id);
  }),
];

/**
 * A card the viewer cannot see ends in findCard with 404; one they see but did not write ends here
 * with 403. Cards of either identity count as own.
 */
function findOwnCard({ db, viewer, params }: Pick<Call, 'db' | 'viewer' | 'params'>): CardRow {
  const card = findCard(db, viewer, params.id);
  return isOwn(viewer, card.author_id) ? card : notAllowed();
}

function hide(db: Call['db'], viewer: Call['viewer'], card: CardRow): void {
  // Stored under the member and not the identity, so a card hidden by the mask is hidden for the
  // open identity too. Repeating it does nothing.
  db.run('INSERT OR IGNORE INTO hidden_cards VALUES (?, ?)', [viewer.memberId, card.id]);
}

/**
 * A card that shares another one again carries the words of that one's author. Whole identities are compared: a
 * mask that changes its owner's text would give itself away.
 */
function wroteFirst({ db }: Pick<Call, 'db'>, card: CardRow): boolean {
  if (card.original_card_id === null) return true;
  // If member 5 wrote the original and their mask, -5, the copy, the ids differ and the answer is
  // false.
  return db.value<number>('SELECT author_id FROM cards WHERE id = ?', [card.original_card_id]) === card.author_id;
}
