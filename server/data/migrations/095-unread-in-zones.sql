-- Unread messages are counted with each reading of the profile: this index alone holds all that the count needs.
DROP INDEX messages_zone;
CREATE INDEX messages_zone ON messages (zone_id, id DESC, sender_id, deleted_at) WHERE zone_id IS NOT NULL;
