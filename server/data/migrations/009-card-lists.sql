-- The cards of a tag are read newest first, without looking at all of them.
ALTER TABLE card_hashtags ADD COLUMN published_at INTEGER NOT NULL DEFAULT 0;   -- the card's, kept by triggers
UPDATE card_hashtags SET published_at = (SELECT published_at FROM cards WHERE id = card_id);
DROP INDEX card_hashtags_tag;
CREATE INDEX card_hashtags_newest ON card_hashtags (hashtag_id, published_at DESC, card_id DESC);
CREATE TRIGGER card_tag_dated AFTER INSERT ON card_hashtags BEGIN
  UPDATE card_hashtags SET published_at = (SELECT published_at FROM cards WHERE id = NEW.card_id)
    WHERE card_id = NEW.card_id AND hashtag_id = NEW.hashtag_id;
END;
CREATE TRIGGER card_dated AFTER UPDATE OF published_at ON cards BEGIN
  UPDATE card_hashtags SET published_at = NEW.published_at WHERE card_id = NEW.id;
END;

-- Who writes most about a tag. Only cards that everybody may see count, so nobody learns of a private zone.
CREATE TABLE hashtag_authors (
  hashtag_id INTEGER NOT NULL REFERENCES hashtags ON DELETE CASCADE,
  author_id INTEGER NOT NULL REFERENCES identities,
  cards INTEGER NOT NULL,
  PRIMARY KEY (hashtag_id, author_id)
) STRICT, WITHOUT ROWID;
INSERT INTO hashtag_authors
  SELECT hashtag_id, author_id, count(*) FROM card_hashtags JOIN cards ON cards.id = card_id
  WHERE private_zone_id IS NULL AND deleted_at IS NULL GROUP BY hashtag_id, author_id;
CREATE TRIGGER author_tagged AFTER INSERT ON card_hashtags BEGIN
  INSERT INTO hashtag_authors
    SELECT NEW.hashtag_id, author_id, 1 FROM cards WHERE id = NEW.card_id AND private_zone_id IS NULL AND deleted_at IS NULL
    ON CONFLICT DO UPDATE SET cards = cards + 1;
END;
CREATE TRIGGER author_card_deleted AFTER UPDATE OF deleted_at ON cards
WHEN OLD.deleted_at IS NULL AND NEW.deleted_at IS NOT NULL AND NEW.private_zone_id IS NULL BEGIN
  UPDATE hashtag_authors SET cards = cards - 1
    WHERE author_id = NEW.author_id AND hashtag_id IN (SELECT hashtag_id FROM card_hashtags WHERE card_id = NEW.id);
END;

-- Three letters in a row lead to the cards whose search text holds them. Only the index is kept here, not the text.
CREATE VIRTUAL TABLE card_search USING fts5 (search_text, content='', contentless_delete=1, detail=none, tokenize='trigram case_sensitive 1');
INSERT INTO card_search (rowid, search_text) SELECT id, search_text FROM cards WHERE deleted_at IS NULL;
CREATE TRIGGER card_searchable AFTER INSERT ON cards WHEN NEW.search_text <> '' BEGIN
  INSERT INTO card_search (rowid, search_text) VALUES (NEW.id, NEW.search_text);
END;
CREATE TRIGGER card_rewritten AFTER UPDATE OF search_text ON cards WHEN NEW.deleted_at IS NULL BEGIN
  INSERT OR REPLACE INTO card_search (rowid, search_text) VALUES (NEW.id, NEW.search_text);
END;
CREATE TRIGGER card_forgotten AFTER UPDATE OF deleted_at ON cards WHEN NEW.deleted_at IS NOT NULL BEGIN
  DELETE FROM card_search WHERE rowid = NEW.id;
END;
