/*
 * Serves the viewer's notifications page by page and marks single ones as read. One joined query
 * brings each row together with what the viewer may still see of its card and zone; the people in
 * those rows are loaded next, and each row then becomes the record that the app shows. Both routes
 * match on the viewer's member_id, so nobody reads or marks the notifications of another member.
 */
import type { Notification } from '../../src/records/notifications.ts';
import { LONGEST } from '../../src/text/lengths.ts';
import { toAddress } from '../community/addresses.ts';
import { tellEvent } from '../community/notification-words.ts';
import type { Cause } from '../community/notification-words.ts';
import { People } from '../community/people.ts';
import { utcTime } from '../community/times.ts';
import { visible } from '../community/visibility.ts';
import { page, pageSize } from '../http/fields.ts';
import { notFound } from '../http/refusal.ts';
import { get, post } from '../http/route.ts';

interface NotificationRow {
  public_id: string;
  cause: Cause;
  actor_id: number | null;
  card_id: number | null;
  zone_id: number | null;
  created_at: number;
  unread: 0 | 1;
  /** The card's author and title, if the viewer may still see it. */
  author_id: number | null;
  title: string | null;
  zone_name: string | null;
  zone_image: string | null;
}

export const notificationRoutes = [
  get('/me/notification/list', { query: { page, page_size: pageSize(50) } }, ({ db, viewer, query }) => {
    // A hidden card leaves its notification in the list, with null author and title. A row that
    // names a zone itself drops out when the zone is deleted or closed to the viewer; one that has
    // its zone only through the card stays. The id settles the order of equal times, so that pages
    // fit together: page 3 of 50 skips 100 rows.
    const rows = db.all<NotificationRow>(
      `SELECT notifications.*, author_id, title, name AS zone_name, thumbnail_image AS zone_image
        FROM notifications LEFT JOIN cards ON cards.id = card_id AND ${visible}
          LEFT JOIN zones ON zones.id = coalesce(notifications.zone_id, cards.zone_id) AND zones.deleted_at IS NULL
            AND (zone_type = 'PUBLIC' OR zones.id IN (SELECT zone_id FROM zone_members WHERE member_id = :member))
        WHERE notifications.member_id = :member AND (notifications.zone_id IS NULL OR zones.id IS NOT NULL)
        ORDER BY notifications.created_at DESC, notifications.id DESC LIMIT :size OFFSET :skip`,
      { member: viewer.memberId, size: query.page_size, skip: (query.page - 1) * query.page_size },
    );
    const people = new People(db, viewer);
    // Loaded for the whole page before the rows are mapped, since both the picture and the message
    // ask for people.
    people.load(rows.flatMap(({ actor_id, author_id }) => [actor_id, author_id].filter(id => id !== null)));
    return {
      notifications: rows.map((row): Notification => {
        const actor = row.actor_id === null ? undefined : people.get(row.actor_id);
        // An invitation without an actor shows its zone, and other events without one the app's
        // icon. A null image, of a person or a zone, falls through to person.svg below.
        const picture = actor ? actor.image : row.cause === 'zone_invite' ? row.zone_image : '/media/icon.png';
        return {
          id: row.public_id,
          icon: toAddress(viewer, picture ?? '/media/person.svg'),
          message: [
            tellEvent(row, viewer.memberId, viewer.language, people),
            row.zone_name ?? '',
            people.plainText(people.beginningOf(row.title ?? '', LONGEST.line)),
          ],
          created_at: utcTime(row.created_at),
          unread: row.unread,
          notification_type: row.cause,
          data: { story_id: String(row.card_id ?? row.zone_id) },
        };
      }),
    };
  }),

  post('/notification/:id/read', {}, ({ db, viewer, params }) => {
    const { changes } = db.run('UPDATE notifications SET unread = 0 WHERE public_id = ? AND member_id = ?', [
      params.id,
      viewer.memberId,
    ]);
    // Phones that were open when ids became random still hold numbers. What they name opens, and stays unread.
    const isFormer = /^\d{1,15}$/.test(params.id);
    // The update does not ask whether the row was still unread, so marking it twice matches it
    // twice and is no error.
    if (!changes && !isFormer) notFound('notification');
    return { unread: 0 };
  }),
];
