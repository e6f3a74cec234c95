-- What members get as a notification's id. A number would tell how many others were told in between: one fewer when a
-- text names a member and the member's own mask.
ALTER TABLE notifications ADD COLUMN public_id TEXT;
UPDATE notifications SET public_id = lower(hex(randomblob(10)));
CREATE UNIQUE INDEX notifications_public ON notifications (public_id);
