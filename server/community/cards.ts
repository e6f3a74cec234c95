import type { DiscoverResult, FeedItem, PollOption, Story, StoryViewerState } from '../../src/records/card.ts';
import type { Comment } from '../../src/records/comments.ts';
import type { Id } from '../../src/records/common.ts';
import type { ZoneType } from '../../src/records/zones.ts';
import type { Database } from '../data/database.ts';
import { listValue } from '../data/database.ts';
import { imageOf, readAttachments, toAddress } from './addresses.ts';
import { commentsOfCards, shortCommentsOfCards } from './comments.ts';
import { tagsOfCards } from './hashtags.ts';
import type { CardTag } from './hashtags.ts';
import { readLinkPreview } from './link-previews.ts';
import { People } from './people.ts';
import { utcTime } from './times.ts';
import type { CardRow } from './visibility.ts';
import type { Viewer } from './viewer.ts';

interface ZoneRow {
  id: number;
  name: string;
  zone_type: ZoneType;
  content_sharable: number;
  deleted_at: number | null;
  pinned_card_id: number | null;
  /** The viewer is a founder or leader. */
  leads: number;
}

interface OptionRow {
  id: number;
  card_id: number;
  author_id: number;
  name: string;
  votes: number;
  chosen: number;
}

interface ReactionCounts {
  card_id: number;
  likes: number;
  dislikes: number;
  own: 'LIKE' | 'DISLIKE' | null;
}

interface RatingRow {
  card_id: number;
  member_id: number;
  /** Null: not sure. */
  value: number | null;
}

interface CommentReactionRow {
  card_id: number;
  id: number;
  parent_id: number | null;
  reaction: 'LIKE' | 'DISLIKE';
}

/** One card as the viewer gets it. */
export function feedItem(db: Database, viewer: Viewer, cardId: number): FeedItem {
  return feedItems(db, viewer, [cardId])[0];
}

/**
 * Cards as the viewer gets them, in the order of the ids. The caller has checked that the viewer may see them.
 * Lists without pages ask for `short` comments: only the last five of a card come whole.
 */
export function feedItems(db: Database, viewer: Viewer, cardIds: number[], { short = false } = {}): FeedItem[] {
  if (!cardIds.length) return [];
  const build = new CardBuilder(db, viewer, cardIds, short);
  return cardIds.map(id => build.item(id));
}

/** The id of a card's entry in the viewer's lists. */
export function entryId(viewer: Viewer, cardId: number): Id {
  return `${viewer.memberId}-${cardId}`;
}

/** The card behind an entry of the viewer's own lists. */
export function cardOfEntry(viewer: Viewer, entry: Id): Id | undefined {
  const [member, card] = entry.split('-');
  return member === String(viewer.memberId) ? card : undefined;
}

/** Reads each table once for all cards of a list. */
class CardBuilder {
  #viewer: Viewer;
  #people: People;
  #cards: Map<number, CardRow>;
  #zones: Map<number, ZoneRow>;
  #originals: Map<number, number>;
  #tags: Map<number, CardTag[]>;
  #reactions: Map<number, ReactionCounts>;
  #options: Map<number, OptionRow[]>;
  #ratings: Map<number, RatingRow[]>;
  #results: Map<number, DiscoverRow[]>;
  #comments: Map<number, (Comment | { id: Id })[]>;
  #commentReactions: Map<number, CommentReactionRow[]>;
  #commented: Set<number>;

  constructor(db: Database, viewer: Viewer, cardIds: number[], short: boolean) {
    const ids = listValue(cardIds);
    const member = viewer.memberId;
    const perCard = <T extends { card_id: number }>(sql: string, values: Record<string, string | number>) =>
      Map.groupBy(db.all<T>(sql, values), row => row.card_id);

    this.#viewer = viewer;
    this.#people = new People(db, viewer);
    const cards = db.all<CardRow>('SELECT * FROM cards WHERE id IN (SELECT value FROM json_each(?))', [ids]);
    this.#cards = new Map(cards.map(card => [card.id, card]));
    this.#zones = new Map(db.all<ZoneRow>(`
      SELECT id, name, zone_type, content_sharable, deleted_at, pinned_card_id,
        EXISTS (SELECT 1 FROM zone_members WHERE zone_id = zones.id AND member_id = :member AND (is_founder = 1 OR is_leader = 1)) AS leads
      FROM zones WHERE id IN (SELECT value FROM json_each(:ids))`,
    { member, ids: listValue(cards.flatMap(card => card.zone_id ?? [])) }).map(zone => [zone.id, zone]));
    this.#originals = new Map(db.all<{ id: number; author_id: number }>(
      'SELECT id, author_id FROM cards WHERE id IN (SELECT value FROM json_each(?))',
      [listValue(cards.flatMap(card => card.original_card_id ?? []))]).map(card => [card.id, card.author_id]));
    this.#tags = Map.groupBy(tagsOfCards(db, viewer, cardIds), tag => tag.card_id);
    this.#reactions = new Map(db.all<ReactionCounts>(`
      SELECT card_id, sum(reaction = 'LIKE') AS likes, sum(reaction = 'DISLIKE') AS dislikes,
        max(CASE WHEN member_id = :member THEN reaction END) AS own
      FROM card_reactions WHERE card_id IN (SELECT value FROM json_each(:ids)) GROUP BY card_id`, { member, ids })
      .map(counts => [counts.card_id, counts]));
    this.#options = perCard<OptionRow>(`
      SELECT id, card_id, author_id, name, (SELECT count(*) FROM poll_votes WHERE option_id = poll_options.id) AS votes,
        EXISTS (SELECT 1 FROM poll_votes WHERE option_id = poll_options.id AND member_id = :member) AS chosen
      FROM poll_options WHERE card_id IN (SELECT value FROM json_each(:ids)) ORDER BY card_id, id`, { member, ids });
    this.#ratings = perCard<RatingRow>('SELECT card_id, member_id, value FROM ratings WHERE card_id IN (SELECT value FROM json_each(:ids))', { ids });
    this.#results = perCard<DiscoverRow>('SELECT * FROM discover_results WHERE card_id IN (SELECT value FROM json_each(:ids)) ORDER BY card_id, position', { ids });
    this.#comments = short ? shortCommentsOfCards(this.#people, cardIds) : commentsOfCards(this.#people, cardIds);
    this.#commentReactions = perCard<CommentReactionRow>(`
      SELECT card_id, id, parent_id, reaction FROM comments JOIN comment_reactions ON comment_id = id AND member_id = :member
      WHERE card_id IN (SELECT value FROM json_each(:ids))`, { member, ids });
    this.#commented = new Set(db.column<number>(`
      SELECT DISTINCT card_id FROM comments WHERE card_id IN (SELECT value FROM json_each(:ids)) AND author_id IN (:member, -:member)`,
    { member, ids }));
    this.#people.load([
      ...cards.map(card => card.author_id),
      ...this.#originals.values(),
      ...[...this.#options.values()].flat().map(option => option.author_id),
    ]);
  }

  item(id: number): FeedItem {
    const card = this.#cards.get(id);
    if (!card) throw new Error(`There is no card ${id}`);
    return { id: entryId(this.#viewer, id), feed: this.#story(card), user: this.#viewerState(card) };
  }

  #story(card: CardRow): Story {
    const { id } = card;
    const people = this.#people;
    const zone = this.#zones.get(card.zone_id ?? 0);
    const comments = this.#comments.get(id) ?? [];
    const originalAuthor = this.#originals.get(card.original_card_id ?? 0);
    return {
      id: String(id),
      type: card.type,
      user: people.summary(card.author_id, 'display_location'),
      published_at: utcTime(card.published_at),
      title: people.text(card.title),
      description: people.text(card.description),
      attachments: readAttachments(this.#viewer, card.attachments),
      link_preview: readLinkPreview(this.#viewer, card.link_preview),
      zone: zone ? {
        id: String(zone.id),
        name: zone.name,
        zone_type: zone.zone_type,
        content_sharable: zone.content_sharable === 1,
        deleted_at: zone.deleted_at === null ? null : utcTime(zone.deleted_at),
      } : null,
      hashtags: card.audience ? [card.audience] : (this.#tags.get(id) ?? []).map(tag => tag.name),
      target_method: card.target_method,
      target_values: JSON.parse(card.target_values),
      likes: this.#reactions.get(id)?.likes ?? 0,
      dislikes: this.#reactions.get(id)?.dislikes ?? 0,
      shares: card.shares,
      comments,
      latest_comments: comments.slice(-5) as Comment[],
      originally_posted_user: originalAuthor === undefined ? null
        : { id: people.idOf(originalAuthor), name: people.get(originalAuthor).name },
      original_story_id: card.original_card_id === null ? null : String(card.original_card_id),
      pinstatus: zone?.pinned_card_id === id,
      permalink: toAddress(this.#viewer, `/site/card/?id=${id}`),
      websocket_channel: card.channel,
      ...this.#ofItsKind(card),
    };
  }

  #ofItsKind(card: CardRow): Partial<Story> {
    switch (card.type) {
      case 'Story.Post': return {};
      case 'Story.Poll': return { poll_type: card.poll_type ?? 'poll', options: (this.#options.get(card.id) ?? []).map(row => this.#option(row)) };
      case 'Story.Review': return { review_type: card.review_type ?? 'get_feedback', ...this.#rating(card.id) };
      case 'Story.Discover': {
        const results = this.#results.get(card.id) ?? [];
        return {
          opinions_count: results.length,
          results: results.slice(0, 10).map(row => discoverResult(this.#viewer, row)),
          discoveries: this.#people.plainText(card.title),
        };
      }
      case 'Story.Article': return { link: card.link ?? '', domain: card.domain ?? '', cover_image: imageOf(this.#viewer, card.cover_image) };
    }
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
    const ratings = this.#ratings.get(cardId) ?? [];
    const values = ratings.flatMap(rating => rating.value ?? []);
    const graph = Array.from({ length: 11 }, (_, value) => values.filter(given => given === value).length);
    const own = ratings.find(rating => rating.member_id === this.#viewer.memberId)?.value ?? null;
    return {
      votes: values.length,
      average: values.length ? Math.round(10 * values.reduce((sum, value) => sum + value, 0) / values.length) / 10 : 0,
      graph_data: graph,
      responses: own === null ? [] : [{ user: { id: this.#people.idOf(this.#viewer.identityId) }, percentage: own }],
    };
  }

  #viewerState(card: CardRow): StoryViewerState {
    const { id } = card;
    const tags = this.#tags.get(id) ?? [];
    const own = this.#reactions.get(id)?.own;
    const chosen = (this.#options.get(id) ?? []).filter(option => option.chosen).map(option => String(option.id));
    const rated = (this.#ratings.get(id) ?? []).some(rating => rating.member_id === this.#viewer.memberId);
    const reactions = this.#commentReactions.get(id) ?? [];
    return {
      liked: own === 'LIKE' ? 1 : 0,
      disliked: own === 'DISLIKE' ? 1 : 0,
      commented: this.#commented.has(id) ? 1 : 0,
      is_answered: chosen.length || rated ? 1 : 0,
      user_responses: chosen,
      shareable: this.#shareable(card),
      common_tags: tags.filter(tag => tag.is_following).map(tag => tag.name),
      uncommon_tags: tags.filter(tag => !tag.is_following).map(tag => tag.name),
      comment_reactions: byId(reactions.filter(({ parent_id }) => parent_id === null)),
      comment_reply_reactions: byId(reactions.filter(({ parent_id }) => parent_id !== null)),
    };
  }

  #shareable(card: CardRow): boolean {
    const zone = this.#zones.get(card.zone_id ?? 0);
    if (!zone) return true;
    if (!zone.content_sharable) return false;
    return zone.zone_type === 'PUBLIC' || (zone.leads === 1 && !this.#viewer.masked);
  }
}

export interface DiscoverRow {
  card_id: number;
  title: string;
  link: string;
  domain: string;
  excerpt: string;
  cover_image: string | null;
}

export function discoverResult(viewer: Viewer, row: DiscoverRow): DiscoverResult {
  const { title, domain, excerpt } = row;
  const link = toAddress(viewer, row.link);
  return { feed: { title, link, domain, excerpt, permalink: link, ...(row.cover_image && { cover_image: imageOf(viewer, row.cover_image) }) } };
}

function byId(rows: CommentReactionRow[]): Record<Id, 'LIKE' | 'DISLIKE'> {
  return Object.fromEntries(rows.map(({ id, reaction }) => [id, reaction]));
}
