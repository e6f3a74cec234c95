-- Cards without a tag are for everybody; the feed finds them, and its other rare kinds, by an index of their own.
ALTER TABLE cards ADD COLUMN tagged INTEGER NOT NULL DEFAULT 0;
UPDATE cards SET tagged = 1 WHERE id IN (SELECT card_id FROM card_hashtags);
CREATE INDEX cards_untagged ON cards (id) WHERE tagged = 0 AND audience IS NULL AND private_zone_id IS NULL AND deleted_at IS NULL;
CREATE INDEX cards_addressed ON cards (zone_id) WHERE audience IS NOT NULL;
CREATE INDEX cards_discoveries ON cards (id) WHERE type = 'Story.Discover';

-- How many cards of a private zone carry a tag: members of the zone add them to the public ones.
CREATE TABLE private_card_counts (
  hashtag_id INTEGER NOT NULL REFERENCES hashtags ON DELETE CASCADE,
  zone_id INTEGER NOT NULL REFERENCES zones ON DELETE CASCADE,
  cards INTEGER NOT NULL,
  PRIMARY KEY (hashtag_id, zone_id)
) STRICT, WITHOUT ROWID;
INSERT INTO private_card_counts
  SELECT hashtag_id, private_zone_id, count(*) FROM card_hashtags JOIN cards ON cards.id = card_id
  WHERE private_zone_id IS NOT NULL AND deleted_at IS NULL GROUP BY hashtag_id, private_zone_id;

CREATE TRIGGER private_card_tagged AFTER INSERT ON card_hashtags BEGIN
  UPDATE cards SET tagged = 1 WHERE id = NEW.card_id AND tagged = 0;
  INSERT INTO private_card_counts
    SELECT NEW.hashtag_id, private_zone_id, 1 FROM cards WHERE id = NEW.card_id AND private_zone_id IS NOT NULL AND deleted_at IS NULL
    ON CONFLICT DO UPDATE SET cards = cards + 1;
END;
CREATE TRIGGER private_card_deleted AFTER UPDATE OF deleted_at ON cards
WHEN OLD.deleted_at IS NULL AND NEW.deleted_at IS NOT NULL AND NEW.private_zone_id IS NOT NULL BEGIN
  UPDATE private_card_counts SET cards = cards - 1
    WHERE zone_id = NEW.private_zone_id AND hashtag_id IN (SELECT hashtag_id FROM card_hashtags WHERE card_id = NEW.id);
END;
