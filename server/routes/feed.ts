/*
 * Answers with a page of cards and, beside it, a count worked out for the same page; a single card
 * goes through findCard first, and only the id found there reaches feedItem.
 */
import { cardSlice } from '../community/card-pages.ts';
import { feedItem, pageOfCards } from '../community/cards.ts';
import { countNewCards, feedPage } from '../community/feed.ts';
import { findCard } from '../community/visibility.ts';
import { get } from '../http/route.ts';

export const feedRoutes = [
  get('/me/feed', { query: cardSlice(10), reads: true }, ({ db, viewer, query }) => ({
    stories: pageOfCards(db, viewer, feedPage(db, viewer, query)),
    stories_count: countNewCards(db, viewer, query.page),
  })),

  get('/feed/story/:id', {}, ({ db, viewer, params }) => feedItem(db, viewer, findCard(db, viewer, params.id).id)),
];
