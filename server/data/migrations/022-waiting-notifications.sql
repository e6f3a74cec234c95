-- Who still has an unread "Somebody likes this card" is asked with every like.
CREATE INDEX notifications_waiting ON notifications (card_id, cause, member_id) WHERE unread = 1 AND actor_id IS NULL;
