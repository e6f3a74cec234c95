/*
 * Turns card ids into the records that a client shows, either one card whole or a list cut to a
 * budget of bytes. Lists are cut twice: first by stored lengths in the database, so that cards
 * without room are never put together, then by the JSON of those that were. One builder serves all
 * cards of a call: its constructor reads rows, comments and authors, and its other methods look
 * them up by card id. Pages stop at the first card without room, while lists without pages give up
 * their heaviest cards.
 */
import { answersInList } from '../../src/records/card.ts';
import type { FeedItem, PollOption, Story, StoryViewerState } from '../../src/records/card.ts';
import type { Id } from '../../src/records/common.ts';
import type { Database } from '../data/database.ts';
import { listValue } from '../data/database.ts';
import { imageOf, readAttachments, toAddress } from './addresses.ts';
import { CardRows } from './card-rows.ts';
import type { CommentReactionRow, OptionRow } from './card-rows.ts';
import { commentsUnder, listedComments } from './comments.ts';
import type { CardComments } from './comments.ts';
import { discoverResult } from './discoveries.ts';
import { readLinkPreview } from './link-previews.ts';
import { People } from './people.ts';
import { mayShare } from './sharing.ts';
import { utcTime } from './times.ts';
import type { CardRow } from './visibility.ts';
import type { Viewer } from './viewer.ts';

/** So much a list of cards may hold, in bytes. Usual cards have two thousand, long ones with many pictures up to twelve. */
const mostInList = 250_000;
/**
 * Up to this size cards count as equally heavy when a list must drop some, so that their order
 * decides and not a few bytes more or less.
 */
const longCard = 12_000;

/** One card with all that belongs to it. The caller has checked that the viewer may see it. */
export function feedItem(db: Database, viewer: Viewer, cardId: number): FeedItem {
  return new CardBuilder(db, viewer, [cardId]).item(cardId);
}

/** Cards for a list, in the order of the ids. Of long conversations and of many answers only a part comes. */
function* listed(db: Database, viewer: Viewer, cardIds: number[]): Iterable<{ item: FeedItem; bytes: number }> {
  const build = new CardBuilder(db, viewer, cardIds, { isList: true });
  // A card is put together only when the loop that reads this generator asks for it. A page that
  // breaks off spares the work for the cards behind.
  for (const id of cardIds) {
    const item = build.item(id);
    // Bytes of UTF-8 count, not characters: a Hindi letter takes three.
    yield { item, bytes: Buffer.byteLength(JSON.stringify(item)) };
  }
}

/**
 * What the cards hold at least, in bytes; of the answers to a question lists show ten. Those that have no room even so aren't put together at all: a hundred heavy ones would keep
 * everybody waiting.
 */
function weigh(db: Database, cardIds: number[]): { id: number; bytes: number }[] {
  // Comments aren't weighed here. A card without a poll_type takes the second branch, where total
  // gives 0 for no rows; sum would give NULL and make the whole weight NULL. The ten shortest
  // answers are taken because any ten that a list shows weigh at least as much.
  const rows = db.all<{ id: number; bytes: number }>(
    `SELECT id, octet_length(title) + octet_length(description) + octet_length(attachments) + iif(poll_type = 'poll',
        (SELECT total(octet_length(name)) FROM poll_options WHERE card_id = cards.id),
        (SELECT total(bytes) FROM
          (SELECT octet_length(name) AS bytes FROM poll_options WHERE card_id = cards.id ORDER BY bytes LIMIT 10))
      ) AS bytes
      FROM cards WHERE id IN (SELECT value FROM json_each(?))`,
    [listValue(cardIds)],
  );
  // The query promises no order, so the map brings the rows back into that of cardIds. Each id
  // must belong to a stored card.
  const byId = new Map(rows.map(row => [row.id, row]));
  return cardIds.map(id => byId.get(id)!);
}

/** Where its cards are heavy a page ends early, and the next one begins behind its last card. */
export function pageOfCards(db: Database, viewer: Viewer, cardIds: number[]): FeedItem[] {
  // The second cut sees only what the first has kept, so it can shorten the page but not fill it
  // up. Both keep the first card, so a page is empty only if cardIds is.
  const ids = beginning(weigh(db, cardIds)).map(({ id }) => id);
  return beginning(listed(db, viewer, ids)).map(({ item }) => item);
}

function beginning<T extends { bytes: number }>(cards: Iterable<T>): T[] {
  const page: T[] = [];
  let room = mostInList;
  for (const card of cards) {
    // The first card stays whatever it weighs, or a page could never get past it. With 200,000,
    // 60,000 and 1,000 bytes the second card brings the room to -10,000 and ends the page,
    // although the third would fit: skipping a card would lose it between two pages.
    if ((room -= card.bytes) < 0 && page.length) break;
    page.push(card);
  }
  return page;
}

/**
 * A list without pages ends where it gets too heavy, but first leaves out the heaviest cards, so that one member's push nobody else's
 * away.
 */
export function listOfCards(db: Database, viewer: Viewer, cardIds: number[]): FeedItem[] {
  // Sorting needs the whole list, so here all cards that pass the first cut are put together.
  // Unlike a page the list can come out empty, if its only card is over the limit.
  const ids = lightest(weigh(db, cardIds)).map(({ id }) => id);
  return lightest([...listed(db, viewer, ids)]).map(({ item }) => item);
}

function lightest<T extends { bytes: number }>(cards: T[]): T[] {
  const burden = ({ bytes }: T) => Math.max(bytes, longCard);
  let room = mostInList;
  // Of 5,000, 240,000 and 10,000 bytes the small ones go first and leave 235,000, so the big one
  // falls out. The room shrinks for refused cards too, so after the first refusal nothing heavier
  // gets in. Equal burdens keep their order, as the sort is stable.
  const kept = new Set(cards.toSorted((a, b) => burden(a) - burden(b)).filter(({ bytes }) => (room -= bytes) >= 0));
  // Filtering the original array restores the order that sorting has changed.
  return cards.filter(card => kept.has(card));
}

/** The id of a card's entry in the viewer's lists. */
function entryId(viewer: Viewer, cardId: number): Id {
  return `${viewer.memberId}-${cardId}`;
}

/** The card behind an entry of the viewer's own lists. */
export function cardOfEntry(viewer: Viewer, entry: Id): Id | undefined {
  // For member 7 the entry "7-31" gives "31"; for anybody else it gives undefined.
  const [member, card] = entry.split('-');
  return member === String(viewer.memberId) ? card : undefined;
}

class CardBuilder {
  #viewer: Viewer;
  #people: People;
  #rows: CardRows;
  #comments: Map<number, CardComments>;
  #isList: boolean;

  constructor(db: Database, viewer: Viewer, cardIds: number[], { isList = false } = {}) {
    this.#viewer = viewer;
    this.#people = new People(db, viewer);
    this.#rows = new CardRows(db, viewer, cardIds);
    // Needs #people, so it can't move further up. For lists, cards without comments get no entry
    // in this map; #story puts empty lists in its place.
    this.#comments = isList ? listedComments(this.#people, cardIds) : new Map(cardIds.map(id => [id, this.#talk(id)]));
    this.#isList = isList;
    const { cards, options, firstAuthors } = this.#rows;
    // Cards and answers both carry an author_id, so their authors load in one go. Those of
    // comments are loaded along with the comments.
    const written = [...cards.values(), ...[...options.values()].flat()];
    this.#people.load([...written.map(({ author_id }) => author_id), ...firstAuthors.values()]);
  }

  #talk(id: number): CardComments {
    const comments = commentsUnder(this.#people, id);
    // Comments come oldest first, so the last five are the newest; with fewer than five all of
    // them appear in both lists.
    return { comments, latest: comments.slice(-5) };
  }

  item(id: number): FeedItem {
    const card = this.#rows.cards.get(id);
    if (!card) throw new Error(`There is no card ${id}`);
    return { id: entryId(this.#viewer, id), feed: this.#story(card), user: this.#viewerState(card) };
  }

  #story(card: CardRow): Story {
    const { id } = card;
    const people = this.#people;
    // A card without a zone looks up 0, which relies on no zone having that id; the story then
    // gets null.
    const zone = this.#rows.zones.get(card.zone_id ?? 0);
    const { comments, latest } = this.#comments.get(id) ?? { comments: [], latest: [] };
    const firstAuthor = this.#rows.firstAuthors.get(card.original_card_id ?? 0);
    return {
      id: String(id),
      type: card.type,
      user: people.summary(card.author_id, 'display_location'),
      published_at: utcTime(card.published_at),
      title: people.text(card.title),
      description: people.text(card.description),
      attachments: readAttachments(this.#viewer, card.attachments),
      link_preview: readLinkPreview(this.#viewer, card.link_preview),
      zone: zone
        ? {
            id: String(zone.id),
            name: zone.name,
            zone_type: zone.zone_type,
            content_sharable: zone.content_sharable === 1,
            deleted_at: zone.deleted_at === null ? null : utcTime(zone.deleted_at),
          }
        : null,
      hashtags: card.audience ? [card.audience] : (this.#rows.tags.get(id) ?? []).map(tag => tag.name),
      target_method: card.target_method,
      target_values: JSON.parse(card.target_values),
      likes: this.#rows.reactions.get(id)?.likes ?? 0,
      dislikes: this.#rows.reactions.get(id)?.dislikes ?? 0,
      shares: card.shares,
      comments,
      latest_comments: latest,
      originally_posted_user:
        firstAuthor === undefined ? null : { id: people.idOf(firstAuthor), name: people.get(firstAuthor).name },
      original_story_id: card.original_card_id === null ? null : String(card.original_card_id),
      pinstatus: zone?.pinned_card_id === id,
      permalink: toAddress(this.#viewer, `/site/card/?id=${id}`),
      websocket_channel: card.channel,
      ...this.#ofItsKind(card),
    };
  }

  #ofItsKind(card: CardRow): Partial<Story> {
    // The fields returned here are spread last into the story, so they win over common ones of the
    // same name. A type without a case would add nothing.
    switch (card.type) {
      case 'Story.Post':
        return {};
      case 'Story.Poll':
        return { poll_type: card.poll_type ?? 'poll', ...this.#options(card) };
      case 'Story.Review':
        return { review_type: card.review_type ?? 'get_feedback', ...this.#rating(card.id) };
      case 'Story.Discover': {
        // The count is of all results, though at most ten go along: 14 finds give a count of 14
        // and ten results.
        const results = this.#rows.results.get(card.id) ?? [];
        return {
          opinions_count: results.length,
          results: results.slice(0, 10).map(row => discoverResult(this.#viewer, row)),
          discoveries: this.#people.plainText(card.title),
        };
      }
      case 'Story.Article':
        return {
          link: toAddress(this.#viewer, card.link ?? ''),
          domain: card.domain ?? '',
          cover_image: imageOf(this.#viewer, card.cover_image),
        };
    }
  }

  /** Of a question with many answers lists bring those that they show. */
  #options(card: CardRow): Pick<Story, 'options' | 'options_count' | 'votes'> {
    const rows = this.#rows.options.get(card.id) ?? [];
    const own = rows.filter(row => row.chosen).map(row => String(row.id));
    const options = rows.map(row => this.#option(row));
    const shown = this.#isList && card.poll_type === 'recommend' ? answersInList(options, own) : options;
    // If nothing was cut, the options speak for themselves. Otherwise the totals are taken from
    // all rows, since the client can't add up votes of answers that it doesn't get.
    if (shown.length === options.length) return { options };
    return { options: shown, options_count: rows.length, votes: rows.reduce((sum, row) => sum + row.votes, 0) };
  }

  #option(row: OptionRow): PollOption {
    return {
      id: String(row.id),
      name: this.#people.text(row.name),
      response_count: row.votes,
      user: { id: this.#people.idOf(row.author_id), name: this.#people.get(row.author_id).name },
    };
  }

  /** Only the viewer's own rating has a name on it. */
  #rating(cardId: number): Pick<Story, 'votes' | 'average' | 'graph_data' | 'responses'> {
    const ratings = this.#rows.ratings.get(cardId) ?? [];
    // One slot for each value from 0 to 10; a value that nobody gave counts 0.
    const graph = Array.from({ length: 11 }, (_, value) => ratings.find(given => given.value === value)?.votes ?? 0);
    const votes = graph.reduce((sum, count) => sum + count, 0);
    // Null means no rating. The test below must compare with null, because 0 is a rating too.
    const own = ratings.find(rating => rating.own)?.value ?? null;
    // The average has one decimal: two votes for 7 and one for 8 make 220 / 3, rounded 73, so 7.3.
    // Without votes it is 0, which avoids dividing by zero.
    return {
      votes,
      average: votes ? Math.round((10 * graph.reduce((sum, count, value) => sum + count * value, 0)) / votes) / 10 : 0,
      graph_data: graph,
      responses: own === null ? [] : [{ user: { id: this.#people.idOf(this.#viewer.identityId) }, percentage: own }],
    };
  }

  #viewerState(card: CardRow): StoryViewerState {
    const { id } = card;
    const tags = this.#rows.tags.get(id) ?? [];
    const own = this.#rows.reactions.get(id)?.own;
    const chosen = (this.#rows.options.get(id) ?? []).filter(option => option.chosen).map(option => String(option.id));
    // Asks for the viewer's row and not its value, so a rating of 0 also counts as answered.
    const rated = (this.#rows.ratings.get(id) ?? []).some(rating => rating.own);
    // Reactions to comments and to replies come mixed; parent_id tells them apart below.
    const reactions = this.#rows.commentReactions.get(id) ?? [];
    return {
      liked: own === 'LIKE' ? 1 : 0,
      disliked: own === 'DISLIKE' ? 1 : 0,
      commented: this.#rows.commented.has(id) ? 1 : 0,
      is_answered: chosen.length || rated ? 1 : 0,
      user_responses: chosen,
      shareable: mayShare(this.#viewer, this.#rows.zones.get(card.zone_id ?? 0)),
      common_tags: tags.filter(tag => tag.is_following).map(tag => tag.name),
      uncommon_tags: tags.filter(tag => !tag.is_following).map(tag => tag.name),
      comment_reactions: byId(reactions.filter(({ parent_id }) => parent_id === null)),
      comment_reply_reactions: byId(reactions.filter(({ parent_id }) => parent_id !== null)),
    };
  }
}

/**
 * Numeric ids become text keys: a LIKE on comment 12 gives { "12": "LIKE" }.
 */
function byId(rows: CommentReactionRow[]): Record<Id, 'LIKE' | 'DISLIKE'> {
  return Object.fromEntries(rows.map(({ id, reaction }) => [id, reaction]));
}
