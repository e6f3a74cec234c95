-- Files of the cloud file store are asked for by their path there. A later file of the same path leaves the earlier one's
-- address alone.
ALTER TABLE uploads ADD COLUMN path TEXT;
CREATE INDEX uploads_path ON uploads (path, created_at) WHERE path IS NOT NULL;
