-- A card that is erased from the table leaves the top of its zone too: nobody could open the zone any more.
CREATE TRIGGER card_erased AFTER DELETE ON cards BEGIN
  UPDATE zones SET pinned_card_id = NULL WHERE pinned_card_id = OLD.id;
END;
UPDATE zones SET pinned_card_id = NULL WHERE pinned_card_id NOT IN (SELECT id FROM cards);
