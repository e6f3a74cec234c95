-- Of each kind a zone has one request to those who run the community, the newest.
ALTER TABLE requests ADD COLUMN zone_id INTEGER REFERENCES zones ON DELETE CASCADE;
UPDATE requests SET zone_id = (SELECT id FROM zones WHERE id = CAST(requests.content ->> '$.zone_id' AS INTEGER))
  WHERE kind <> 'feedback';
DELETE FROM requests WHERE zone_id IS NOT NULL
  AND id NOT IN (SELECT max(id) FROM requests WHERE zone_id IS NOT NULL GROUP BY zone_id, kind);
CREATE UNIQUE INDEX requests_zone ON requests (zone_id, kind) WHERE zone_id IS NOT NULL;
