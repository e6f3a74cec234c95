import { folded } from '../../src/text/folded.ts';
import type { Database } from '../data/database.ts';
import { mention, mentionMark, nameOf } from './mentions.ts';

interface Written {
  title: string;
  description: string;
  author: string;
  tags: string | null;
}

/** Stores what searches look through: a card's texts as people read them, its tags, and its author as it shows. */
export function indexCard(db: Database, cardId: number): void {
  const card = db.one<Written>(
    `SELECT title, description, name AS author, (
        SELECT group_concat('#' || hashtags.name, ' ') FROM card_hashtags JOIN hashtags ON hashtags.id = hashtag_id
        WHERE card_id = cards.id
      ) AS tags
      FROM cards JOIN identities ON identities.id = author_id WHERE cards.id = ?`,
    [cardId],
  )!;
  const readable = (text: string) => text.replace(mentionMark, (_mark, id) => `@${nameOf(db, id)}`);
  const text = [readable(card.title), readable(card.description), card.tags ?? '', card.author].join('\n');
  db.run('UPDATE cards SET search_text = ? WHERE id = ?', [folded(text), cardId]);
}

/** After a change of name: what the identity has written, and where it is mentioned. */
export function indexCardsOf(db: Database, identityId: number, former: string): void {
  const written = db.column<number>('SELECT id FROM cards WHERE author_id = ?', [identityId]);
  const terms = former && searchTerms(folded(`@${former}`));
  const mentioning = terms
    ? db.column<number>(
        `SELECT id FROM cards WHERE id IN (SELECT rowid FROM card_search WHERE card_search MATCH ?)
          AND instr(title || description, ?)`,
        [terms, mention(identityId)],
      )
    : [];
  for (const id of new Set([...written, ...mentioning])) indexCard(db, id);
}

/** Finds the cards that hold every three letters in a row of a text; undefined for texts shorter than that. */
export function searchTerms(text: string): string | undefined {
  const letters = [...text].slice(0, 40);
  const terms = letters.slice(2).map(
    (_letter, n) =>
      `"${letters
        .slice(n, n + 3)
        .join('')
        .replaceAll('"', '""')}"`,
  );
  return terms.length ? [...new Set(terms)].join(' AND ') : undefined;
}
