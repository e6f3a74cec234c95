import type { ZoneType } from '../../src/records/zones.ts';
import type { Database } from '../data/database.ts';
import { listValue } from '../data/database.ts';
import type { DiscoverRow } from './discoveries.ts';
import { tagsOfCards } from './hashtags.ts';
import type { CardTag } from './hashtags.ts';
import type { CardRow } from './visibility.ts';
import type { Viewer } from './viewer.ts';

export interface ZoneRow {
  id: number;
  name: string;
  zone_type: ZoneType;
  content_sharable: number;
  deleted_at: number | null;
  pinned_card_id: number | null;
  /** The viewer is a founder or leader. */
  leads: number;
}

export interface OptionRow {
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
  /** Null: not sure. */
  value: number | null;
  /** How many members have given this value, and whether the viewer is one of them. */
  votes: number;
  own: 0 | 1;
}

export interface CommentReactionRow {
  card_id: number;
  id: number;
  parent_id: number | null;
  reaction: 'LIKE' | 'DISLIKE';
}

export function zonesOf(db: Database, viewer: Viewer, cards: CardRow[]): Map<number, ZoneRow> {
  const zones = db.all<ZoneRow>(
    `SELECT id, name, zone_type, content_sharable, deleted_at, pinned_card_id,
        EXISTS (SELECT 1 FROM zone_members
          WHERE zone_id = zones.id AND member_id = :member AND (is_founder = 1 OR is_leader = 1)) AS leads
      FROM zones WHERE id IN (SELECT value FROM json_each(:ids))`,
    { member: viewer.memberId, ids: listValue(cards.flatMap(card => card.zone_id ?? [])) },
  );
  return new Map(zones.map(zone => [zone.id, zone]));
}

/** All that a list of cards consists of but its comments. Each table is read once for all cards. */
export class CardRows {
  readonly cards: Map<number, CardRow>;
  readonly zones: Map<number, ZoneRow>;
  /** The authors of first cards that are shared again here, by the first card. */
  readonly firstAuthors: Map<number, number>;
  readonly tags: Map<number, CardTag[]>;
  readonly reactions: Map<number, ReactionCounts>;
  readonly options: Map<number, OptionRow[]>;
  readonly ratings: Map<number, RatingRow[]>;
  readonly results: Map<number, DiscoverRow[]>;
  /** The viewer's own reactions to comments. */
  readonly commentReactions: Map<number, CommentReactionRow[]>;
  /** Cards that the viewer has commented on, as whichever identity. */
  readonly commented: Set<number>;

  constructor(db: Database, viewer: Viewer, cardIds: number[]) {
    const ids = listValue(cardIds);
    const own = { ids, member: viewer.memberId };
    const listed = 'card_id IN (SELECT value FROM json_each(:ids))';
    const perCard = <T extends { card_id: number }>(sql: string, values: { ids: string; member?: number } = { ids }) =>
      Map.groupBy(db.all<T>(sql, values), row => row.card_id);

    const cards = db.all<CardRow>('SELECT * FROM cards WHERE id IN (SELECT value FROM json_each(?))', [ids]);
    this.cards = new Map(cards.map(card => [card.id, card]));
    this.zones = zonesOf(db, viewer, cards);
    const firsts = db.all<{ id: number; author_id: number }>(
      'SELECT id, author_id FROM cards WHERE id IN (SELECT value FROM json_each(?))',
      [listValue(cards.flatMap(card => card.original_card_id ?? []))],
    );
    this.firstAuthors = new Map(firsts.map(card => [card.id, card.author_id]));
    this.tags = Map.groupBy(tagsOfCards(db, viewer, cardIds), tag => tag.card_id);
    const reactions = db.all<ReactionCounts>(
      `SELECT card_id, sum(reaction = 'LIKE') AS likes, sum(reaction = 'DISLIKE') AS dislikes,
          max(CASE WHEN member_id = :member THEN reaction END) AS own
        FROM card_reactions WHERE ${listed} GROUP BY card_id`,
      own,
    );
    this.reactions = new Map(reactions.map(counts => [counts.card_id, counts]));
    this.options = perCard(
      `SELECT id, card_id, author_id, name,
          (SELECT count(*) FROM poll_votes WHERE option_id = poll_options.id) AS votes,
          EXISTS (SELECT 1 FROM poll_votes WHERE option_id = poll_options.id AND member_id = :member) AS chosen
        FROM poll_options WHERE ${listed} ORDER BY card_id, id`,
      own,
    );
    this.ratings = perCard(
      `SELECT card_id, value, count(*) AS votes, max(member_id = :member) AS own
        FROM ratings WHERE ${listed} GROUP BY card_id, value`,
      own,
    );
    this.results = perCard(`SELECT * FROM discover_results WHERE ${listed} ORDER BY card_id, position`);
    this.commentReactions = perCard(
      `SELECT card_id, id, parent_id, reaction
        FROM comments JOIN comment_reactions ON comment_id = id AND member_id = :member WHERE ${listed}`,
      own,
    );
    this.commented = new Set(
      db.column<number>(
        `SELECT DISTINCT card_id FROM comments WHERE ${listed} AND author_id IN (:member, -:member)`,
        own,
      ),
    );
  }
}
