-- One that is still unread is renewed in place of a further one. The bell counts those that came or were renewed since it was
-- last tapped, which a number kept beside them couldn't tell apart.
ALTER TABLE notifications ADD COLUMN is_new INTEGER NOT NULL DEFAULT 1;
UPDATE notifications SET is_new = id IN (
  SELECT newest.id FROM (
    SELECT id, member_id, row_number() OVER (PARTITION BY member_id ORDER BY created_at DESC, id DESC) AS place
    FROM notifications
  ) AS newest JOIN members ON members.id = newest.member_id WHERE place <= new_notification_count
);
-- What was told to the member behind a mask is renewed by itself: the time that it takes would tell whose mask it is.
ALTER TABLE notifications ADD COLUMN masked INTEGER NOT NULL DEFAULT 0;
ALTER TABLE members DROP COLUMN new_notification_count;
CREATE INDEX notifications_new ON notifications (member_id) WHERE is_new = 1;
DROP INDEX notifications_waiting;
CREATE INDEX notifications_waiting ON notifications (card_id, cause, member_id) WHERE unread = 1;
CREATE INDEX notifications_read ON notifications (created_at) WHERE unread = 0;
