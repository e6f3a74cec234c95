import type { Id } from '../../src/records/common.ts';
import type { Database } from '../data/database.ts';
import { line, page, shortPageSize, withDefault } from '../http/fields.ts';
import { cardOfEntry } from './cards.ts';
import type { Viewer } from './viewer.ts';
import { rowId } from './visibility.ts';

/** Which cards of a list are asked for. */
export interface CardSlice {
  page: number;
  page_size: number;
  /** The last entry that the reader got. The list goes on behind it, whatever has come or gone since. */
  after: Id;
}

export function cardSlice(usualSize: number) {
  return { page, page_size: shortPageSize(usualSize), after: withDefault(line, '') };
}

/** Ends a query on `cards` with the values of `place`. */
export const newestFirst = `(cards.published_at, cards.id) < (:place_time, :place_id)
  ORDER BY cards.published_at DESC, cards.id DESC LIMIT :size OFFSET :skip`;

/** Where a page begins. Readers who don't say what they got last are counted pages. */
export function place(db: Database, viewer: Viewer, { page, page_size: size, after }: CardSlice) {
  const last = db.one<{ place_time: number; place_id: number }>(
    'SELECT published_at AS place_time, id AS place_id FROM cards WHERE id = ?',
    [rowId(cardOfEntry(viewer, after))],
  );
  return last ? { ...last, size, skip: 0 } : { place_time: 2 ** 52, place_id: 0, size, skip: (page - 1) * size };
}
