import { folded } from '../../src/text/folded.ts';
import type { Database } from '../data/database.ts';
import { searchTerms } from './card-search.ts';
import { newestFirst, place } from './card-pages.ts';
import type { CardSlice } from './card-pages.ts';
import { gathered, visible } from './visibility.ts';
import type { CardRow } from './visibility.ts';
import type { Viewer } from './viewer.ts';

/** Lists without pages end here. */
const longest = 100;

/** Cards whose text, tags or author hold the search text, newest first. */
export function searchCards(db: Database, viewer: Viewer, search: string, slice: CardSlice): number[] {
  const text = folded(search.trim());
  const terms = searchTerms(text);
  const found = `instr(search_text, :text) AND ${gathered} AND ${newestFirst}`;
  const values = { member: viewer.memberId, masked: viewer.masked, text, ...place(db, viewer, slice) };
  // A frequent text is soon found among the newest cards; for a rare one the index names the few that have it.
  return terms && isRare(db, terms)
    ? db.column<number>(
        `SELECT id FROM cards NOT INDEXED
          WHERE id IN (SELECT rowid FROM card_search WHERE card_search MATCH :terms) AND ${found}`,
        { ...values, terms },
      )
    : db.column<number>(`SELECT id FROM cards INDEXED BY cards_newest WHERE ${found}`, values);
}

function isRare(db: Database, terms: string): boolean {
  const few = 1000;
  return (
    db.value<number>('SELECT count(*) FROM (SELECT 1 FROM card_search WHERE card_search MATCH ? LIMIT ?)', [
      terms,
      few,
    ])! < few
  );
}

/** The newest cards with a tag; a zone's page asks for its own. */
export function taggedCards(db: Database, viewer: Viewer, hashtagId: number, zoneId = 0): number[] {
  if (!zoneId) return newest(db, viewer, [hashtagId]);
  return db.column<number>(
    `SELECT id FROM cards WHERE zone_id = :zone AND ${visible}
      AND EXISTS (SELECT 1 FROM card_hashtags WHERE card_id = cards.id AND hashtag_id = :tag)
      ORDER BY published_at DESC, id DESC LIMIT :longest`,
    { zone: zoneId, tag: hashtagId, member: viewer.memberId, longest },
  );
}

/** The newest other cards that share a tag with a card. */
export function relatedCards(db: Database, viewer: Viewer, card: CardRow): number[] {
  const tags = db.column<number>('SELECT hashtag_id FROM card_hashtags WHERE card_id = ?', [card.id]);
  return newest(db, viewer, tags, card.id);
}

/** Each tag names its newest cards by an index of its own; the newest of all stand among them. */
function newest(db: Database, viewer: Viewer, hashtagIds: number[], except = 0): number[] {
  const cards = hashtagIds.flatMap(tag =>
    db.all<{ id: number; published_at: number }>(
      `SELECT cards.id, cards.published_at
        FROM card_hashtags INDEXED BY card_hashtags_newest CROSS JOIN cards ON cards.id = card_id
        WHERE hashtag_id = :tag AND card_id <> :except AND ${gathered}
        ORDER BY card_hashtags.published_at DESC, card_id DESC LIMIT :longest`,
      { tag, except, member: viewer.memberId, masked: viewer.masked, longest },
    ),
  );
  cards.sort((a, b) => b.published_at - a.published_at || b.id - a.id);
  return [...new Set(cards.map(card => card.id))].slice(0, longest);
}
