-- A card that was taken down by mistake is found and counted again once it is put back.
CREATE TRIGGER card_restored AFTER UPDATE OF deleted_at ON cards WHEN OLD.deleted_at IS NOT NULL AND NEW.deleted_at IS NULL BEGIN
  INSERT OR REPLACE INTO card_search (rowid, search_text) VALUES (NEW.id, NEW.search_text);
  UPDATE hashtags SET public_cards = public_cards + 1
    WHERE NEW.private_zone_id IS NULL AND id IN (SELECT hashtag_id FROM card_hashtags WHERE card_id = NEW.id);
  UPDATE hashtag_authors SET cards = cards + 1 WHERE NEW.private_zone_id IS NULL AND author_id = NEW.author_id
    AND hashtag_id IN (SELECT hashtag_id FROM card_hashtags WHERE card_id = NEW.id);
  UPDATE private_card_counts SET cards = cards + 1
    WHERE zone_id = NEW.private_zone_id AND hashtag_id IN (SELECT hashtag_id FROM card_hashtags WHERE card_id = NEW.id);
END;
