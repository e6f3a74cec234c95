import type { Database } from '../data/database.ts';
import { notAllowed, notFound } from '../http/refusal.ts';
import type { Call } from '../http/route.ts';
import { zonesOf } from './card-rows.ts';
import type { ZoneRow } from './card-rows.ts';
import { ownHost } from './mentions.ts';
import { notifyOfCard } from './notifications.ts';
import type { Viewer } from './viewer.ts';
import { rowId, visible } from './visibility.ts';
import type { CardRow } from './visibility.ts';

export const notTheAuthor = {
  english: 'Only the author can change the text of this card',
  hindi: 'इस कार्ड को सिर्फ़ इसे लिखने वाले ही एडिट कर सकते हैं',
};

/**
 * Who may share a card: everybody, unless its zone keeps its cards to itself. Those of a private zone only who leads it, and not
 * behind a mask, which would tell whose it is.
 */
export function mayShare(viewer: Viewer, zone: ZoneRow | undefined): boolean {
  if (!zone) return true;
  if (!zone.content_sharable) return false;
  return zone.zone_type === 'PUBLIC' || (zone.leads === 1 && !viewer.masked);
}

/**
 * The first card behind a re-share. It may be out of the viewer's sight while one of its re-shares isn't, so
 * any visible one that may be shared counts. Only its words go on: the others may have been changed since, for their zone alone.
 */
export function shareAgain(db: Database, viewer: Viewer, sentId: string, title: string): number {
  const first =
    db.value<number>('SELECT coalesce(original_card_id, id) FROM cards WHERE id = ?', [rowId(sentId)]) ??
    notFound('card');
  const family = db.all<CardRow>(
    `SELECT * FROM cards WHERE (id = :first OR original_card_id = :first) AND ${visible}`,
    { first, member: viewer.memberId },
  );
  if (!family.length) notFound('card');
  const zones = zonesOf(db, viewer, family);
  const shareable = family.filter(card => mayShare(viewer, zones.get(card.zone_id ?? 0)));
  if (!shareable.length)
    notAllowed({ english: 'Sorry, this card may not be shared', hindi: 'माफ़ कीजिए, यह कार्ड शेयर नहीं किया जा सकता' });
  const author = db.value<number>('SELECT author_id FROM cards WHERE id = ?', [first]);
  // The app puts a description into the new title, on the home timeline behind a full stop, and then where discoveries are found.
  const page = discoveriesPage(db, first);
  const copied = shareable.some(card =>
    ['', `. ${card.description}`, card.description].some(
      end => sameWords(card.title + end, title) || sameWords(card.title + end + page, title),
    ),
  );
  if (author !== viewer.identityId && !copied) notAllowed(notTheAuthor);
  return first;
}

function discoveriesPage(db: Database, cardId: number): string {
  const link =
    db.value<string>('SELECT link FROM discover_results WHERE card_id = ? ORDER BY position', [cardId]) ?? '';
  const [page] = link.split('#');
  return page.startsWith('/') ? ownHost + page : page;
}

/** Sending a text adds blanks around mentions and straightens quotes; that changes no words. */
export function sameWords(a: string, b: string): boolean {
  const words = (text: string) => text.replace(/\s+/g, '').replace(/[‘’]/g, "'").replace(/[“”]/g, '"');
  return words(a) === words(b);
}

export function notifyOfShare(call: Pick<Call, 'db' | 'viewer' | 'outbox'>, first: number): void {
  const card = call.db.one<CardRow>('SELECT * FROM cards WHERE id = ? AND deleted_at IS NULL', [first]);
  if (card) notifyOfCard(call, card, 'share');
}
