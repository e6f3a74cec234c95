-- What is new to a member in a zone follows from the last card and message that were there when the zone was last
-- read. Ids stay when the dates of the demo community move.
ALTER TABLE zone_members DROP COLUMN cards_seen_at;
ALTER TABLE zone_members ADD COLUMN seen_card_id INTEGER NOT NULL DEFAULT 0;
ALTER TABLE zone_members ADD COLUMN seen_message_id INTEGER NOT NULL DEFAULT 0;
CREATE INDEX cards_in_zone ON cards (zone_id) WHERE zone_id IS NOT NULL AND deleted_at IS NULL;
