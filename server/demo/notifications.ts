/*
 * Works out notifications from the comments, cards and votes already stored, so it has to run
 * after the themes that make them. Three collectors return rows of one shape; these are joined,
 * rid of what people did themselves, sorted by time and inserted as read. Each member's newest
 * five are then marked unread. Identities can be negative, for masks, so members are found by the
 * absolute value.
 */
import { mentionedIn } from '../community/mentions.ts';
import type { Cause } from '../community/notification-words.ts';
import { randomName } from '../community/secrets.ts';
import { hour } from '../community/times.ts';
import { addCard } from './cards.ts';
import { memberNamed } from './seed.ts';
import type { Seed } from './seed.ts';
import { post } from './stories/card.ts';
import { zoneNamed } from './zones.ts';

/**
 * The member is always the positive id, while the actor keeps its sign, so a mask stays a mask. No
 * actor means that the row names nobody.
 */
interface Told {
  member_id: number;
  cause: Cause;
  actor_id: number | null;
  card_id: number | null;
  zone_id: number | null;
  created_at: number;
}

/** As if everybody had been told of what the demo community has done so far. */
export function seedNotifications(seed: Seed): void {
  const { db } = seed;
  // Comes first, so that the comment on this card is among those collected below.
  addDeletedCard(seed);
  // Nobody is told of their own doings, not even of those under their mask. A missing actor counts
  // as 0, which is no member's id, so such rows stay.
  const told: Told[] = [...aboutComments(seed), ...aboutCards(seed), ...aboutZones(seed)].filter(
    ({ member_id, actor_id }) => member_id !== Math.abs(actor_id ?? 0),
  );
  // Inserted from old to new, so that ids rise with time and can settle ties between equal dates.
  for (const row of told.sort((a, b) => a.created_at - b.created_at)) {
    db.insert('notifications', { ...row, public_id: randomName(), unread: 0, is_new: 0 });
  }
  db.run(`UPDATE notifications SET unread = 1, is_new = 1 WHERE id IN (
    SELECT id FROM notifications AS newest WHERE newest.member_id = notifications.member_id ORDER BY created_at DESC, id DESC LIMIT 5)`);
}

/** A card that was discussed and then taken back. */
function addDeletedCard(seed: Seed): void {
  const id = addCard(seed, {
    by: 'asha',
    age: { days: 3 },
    columns: post,
    title: 'Sold: one wardrobe, slightly haunted',
    comments: [{ by: 'imran', text: 'Does the ghost come with it?' }],
  });
  seed.db.run('UPDATE cards SET deleted_at = ? WHERE id = ?', [seed.now - 12 * hour, id]);
}

/** Authors and earlier commenters hear of comments; whoever is answered or mentioned hears of that instead. */
function aboutComments({ db }: Seed): Told[] {
  const comments = db.all<{
    card_id: number;
    by: number;
    description: string;
    created_at: number;
    answered: number | null;
    author: number;
  }>(
    `SELECT comments.card_id, comments.author_id AS by, comments.description, comments.created_at,
        parent.author_id AS answered, cards.author_id AS author
      FROM comments JOIN cards ON cards.id = comments.card_id LEFT JOIN comments AS parent ON parent.id = comments.parent_id
      ORDER BY comments.created_at`,
  );
  const commenters = new Map<number, Set<number>>();
  // The comments come in order of time, so the set holds the author and those who commented
  // before. A later cause replaces an earlier one in the map, which leaves one row per member and
  // comment. If 1 wrote the card, 2 comments and 3 answers 2, then 3's comment gives 1 a 'comment'
  // and 2 a 'reply'; a mention would replace either.
  return comments.flatMap(({ card_id, by, description, created_at, answered, author }) => {
    const interested = commenters.get(card_id) ?? new Set([Math.abs(author)]);
    const causes = new Map(Array.from(interested, (member): [number, Cause] => [member, 'comment']));
    // The commenter joins only after the causes are copied, and so counts from the next comment
    // on.
    commenters.set(card_id, interested.add(Math.abs(by)));
    if (answered) causes.set(Math.abs(answered), 'reply');
    for (const identity of mentionedIn(description)) causes.set(Math.abs(identity), 'mention');
    return Array.from(causes, ([member_id, cause]) => ({
      member_id,
      cause,
      actor_id: by,
      card_id,
      zone_id: null,
      created_at,
    }));
  });
}

/** What else happens to a card, some hours after it appeared. */
function aboutCards({ db, now }: Seed): Told[] {
  // Likes, votes and ratings give one row per card, however many there were, and name no actor.
  // Their times are set a few hours after publication.
  const told = db.all<Omit<Told, 'zone_id'>>(
    `SELECT abs(author_id) AS member_id, 'like' AS cause, NULL AS actor_id, id AS card_id, published_at + 2 * :hour AS created_at
      FROM cards WHERE EXISTS (SELECT 1 FROM card_reactions WHERE card_id = cards.id AND reaction = 'LIKE' AND member_id <> abs(author_id))
    UNION ALL SELECT abs(author_id), 'vote', NULL, id, published_at + 3 * :hour
      FROM cards WHERE EXISTS (SELECT 1 FROM poll_votes JOIN poll_options ON poll_options.id = option_id WHERE card_id = cards.id)
    UNION ALL SELECT abs(author_id), 'rating', NULL, id, published_at + 4 * :hour
      FROM cards WHERE EXISTS (SELECT 1 FROM ratings WHERE card_id = cards.id AND member_id <> abs(author_id))
    UNION ALL SELECT abs(cards.author_id), 'recommendation', poll_options.author_id, cards.id, published_at + 5 * :hour
      FROM poll_options JOIN cards ON cards.id = card_id WHERE poll_type = 'recommend'
    UNION ALL SELECT abs(first.author_id), 'share', again.author_id, first.id, again.published_at
      FROM cards AS again JOIN cards AS first ON first.id = again.original_card_id`,
    { hour },
  );
  const mentions = db
    .all<{ id: number; by: number; text: string; at: number }>(
      'SELECT id, author_id AS by, title || description AS text, published_at AS at FROM cards',
    )
    .flatMap(({ id, by, text, at }) =>
      mentionedIn(text).map((identity): Omit<Told, 'zone_id'> => ({
        member_id: Math.abs(identity),
        cause: 'mention',
        actor_id: by,
        card_id: id,
        created_at: at,
      })),
    );
  // The added hours can reach past the present: a card published one hour ago would have its like
  // an hour from now. Such rows are left out.
  return [...told, ...mentions].filter(row => row.created_at < now).map(row => ({ ...row, zone_id: null }));
}

/**
 * Twelve minutes old, the invitations are likely to be among the newest. The zone must already
 * exist under exactly this name.
 */
function aboutZones(seed: Seed): Told[] {
  return ['asha', 'lakshmi', 'vikram'].map(key => ({
    member_id: memberNamed(seed, key),
    cause: 'zone_invite',
    actor_id: null,
    card_id: null,
    zone_id: zoneNamed(seed, 'रविवार की रसोई'),
    created_at: seed.now - hour / 5,
  }));
}
