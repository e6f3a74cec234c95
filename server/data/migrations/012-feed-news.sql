-- Like a zone, the feed remembers the last card that was there: its id stays when dates move.
ALTER TABLE members ADD COLUMN feed_seen_card_id INTEGER;   -- null until the feed was first read
UPDATE members SET feed_seen_card_id = (SELECT coalesce(max(id), 0) FROM cards WHERE published_at <= feed_seen_at)
  WHERE feed_seen_at IS NOT NULL;
ALTER TABLE members DROP COLUMN feed_seen_at;
