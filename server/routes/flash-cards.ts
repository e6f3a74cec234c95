import type { FlashCard } from '../../src/records/prompts.ts';
import { toAddress } from '../community/addresses.ts';
import { day } from '../community/times.ts';
import type { Viewer } from '../community/viewer.ts';
import { rowId } from '../community/visibility.ts';
import type { Database } from '../data/database.ts';
import { line, optional } from '../http/fields.ts';
import { post } from '../http/route.ts';

/** A flash card as it is kept. */
export interface StoredFlashCard extends Omit<FlashCard, 'id'> {
  /** The version of the app that a card with the interaction STORE offers. */
  version?: string;
  /** Only for who has been a member for so many days: on the first one there is enough to look at. */
  after_days?: number;
}

export const flashCardRoutes = [
  post('/flash_cards/list', { body: { app_version: optional(line) } }, ({ db, viewer, body }) => {
    const rows = db.all<{ id: number; content: string }>(
      `SELECT id, content FROM flash_cards
        WHERE id NOT IN (SELECT flash_card_id FROM removed_flash_cards WHERE member_id = ?) ORDER BY position`,
      [viewer.memberId],
    );
    const joined = db.value<number>('SELECT created_at FROM members WHERE id = ?', [viewer.memberId])!;
    const birthday = hasBirthday(db, viewer);
    const cards = rows.flatMap(({ id, content }): FlashCard[] => {
      const { version, after_days = 0, ...card } = JSON.parse(content) as StoredFlashCard;
      if (joined > Date.now() - after_days * day) return [];
      if (card.interaction === 'WISH' && !birthday) return [];
      if (card.interaction === 'STORE' && !isOlder(body.app_version, version)) return [];
      return [
        {
          id: String(id),
          ...card,
          flash_image: toAddress(viewer, card.flash_image),
          action_url: toAddress(viewer, card.action_url),
          secondary_url: toAddress(viewer, card.secondary_url),
        },
      ];
    });
    return [{ cards }];
  }),

  post('/flash/remove/FLASHCARDS', { body: { card_id: line } }, ({ db, viewer, body }) => {
    db.run('INSERT OR IGNORE INTO removed_flash_cards SELECT ?, id FROM flash_cards WHERE id = ?', [
      viewer.memberId,
      rowId(body.card_id),
    ]);
  }),
];

function hasBirthday(db: Database, { memberId }: Viewer): boolean {
  const today = "strftime('%m-%d', 'now', 'localtime')";
  return db.value(`SELECT 1 FROM members WHERE id = ? AND strftime('%m-%d', dob) = ${today}`, [memberId]) !== undefined;
}

/** A browser names no version: it always runs the newest. */
function isOlder(installed: string | undefined, newest = ''): boolean {
  return !!installed && installed.localeCompare(newest, 'en', { numeric: true }) < 0;
}
