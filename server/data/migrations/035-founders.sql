-- Who has founded a zone. Founders may hand it on; how many a member has begun doesn't change by that.
ALTER TABLE zones ADD COLUMN founded_by INTEGER REFERENCES members ON DELETE SET NULL;
UPDATE zones SET founded_by = (
  SELECT member_id FROM zone_members WHERE zone_id = id AND is_founder = 1 ORDER BY joined_at, member_id LIMIT 1
) WHERE zone_type = 'PRIVATE';
CREATE INDEX zones_founder ON zones (founded_by) WHERE founded_by IS NOT NULL;
