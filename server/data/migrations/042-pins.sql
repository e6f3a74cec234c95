-- A card that is taken down is gone from the top of its zone too, whoever takes it down.
CREATE TRIGGER card_unpinned AFTER UPDATE OF deleted_at ON cards WHEN NEW.deleted_at IS NOT NULL BEGIN
  UPDATE zones SET pinned_card_id = NULL WHERE pinned_card_id = NEW.id;
END;
