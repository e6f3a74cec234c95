import type { FlashCard } from '../../src/records/card.ts';
import { toAddress } from '../community/addresses.ts';
import { rowId } from '../community/visibility.ts';
import { text } from '../http/fields.ts';
import { post } from '../http/route.ts';

export const flashCardRoutes = [
  post('/flash_cards/list', {}, ({ db, viewer }) => {
    const rows = db.all<{ id: number; content: string }>(
      `SELECT id, content FROM flash_cards
        WHERE id NOT IN (SELECT flash_card_id FROM removed_flash_cards WHERE member_id = ?) ORDER BY position`,
      [viewer.memberId],
    );
    const cards = rows.map(({ id, content }): FlashCard => {
      const card = JSON.parse(content) as Omit<FlashCard, 'id'>;
      return {
        id: String(id),
        ...card,
        flash_image: toAddress(viewer, card.flash_image),
        action_url: toAddress(viewer, card.action_url),
        secondary_url: toAddress(viewer, card.secondary_url),
      };
    });
    return [{ cards }];
  }),

  post('/flash/remove/FLASHCARDS', { body: { card_id: text } }, ({ db, viewer, body }) => {
    db.run('INSERT OR IGNORE INTO removed_flash_cards SELECT ?, id FROM flash_cards WHERE id = ?', [
      viewer.memberId,
      rowId(body.card_id),
    ]);
  }),
];
