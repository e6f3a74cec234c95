/*
 * Serves three lists of cards: the matches of a text search, the cards related to one card, and
 * the discover results stored for a card. The two routes that start from a card resolve it with
 * findCard for the viewer before they look anything up by it.
 */
import { relatedCards, searchCards } from '../community/card-lists.ts';
import { cardSlice } from '../community/card-pages.ts';
import { listOfCards, pageOfCards } from '../community/cards.ts';
import { discoverResult } from '../community/discoveries.ts';
import type { DiscoverRow } from '../community/discoveries.ts';
import { findCard } from '../community/visibility.ts';
import { page, pageSize, text, withDefault } from '../http/fields.ts';
import { get, post } from '../http/route.ts';

/**
 * Discover rows are cut in order of position: page 3 with a page_size of 10 skips (3 - 1) * 10 =
 * 20 rows.
 */
export const cardListRoutes = [
  post(
    '/story/search',
    { body: { ...cardSlice(7), search_string: withDefault(text, '') } },
    ({ db, viewer, body }) => ({
      stories: pageOfCards(db, viewer, searchCards(db, viewer, body.search_string, body)),
    }),
  ),

  get('/story/:id/related', {}, ({ db, viewer, params }) => ({
    stories: listOfCards(db, viewer, relatedCards(db, viewer, findCard(db, viewer, params.id))),
  })),

  get('/story/discover/:id/all', { query: { page, page_size: pageSize(10) } }, ({ db, viewer, params, query }) =>
    db
      .all<DiscoverRow>('SELECT * FROM discover_results WHERE card_id = ? ORDER BY position LIMIT ? OFFSET ?', [
        findCard(db, viewer, params.id).id,
        query.page_size,
        (query.page - 1) * query.page_size,
      ])
      .map(row => discoverResult(viewer, row)),
  ),
];
