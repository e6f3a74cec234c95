-- Of a phone nothing is read but its id. The one that was used longest ago makes room for another.
ALTER TABLE devices DROP COLUMN platform;
ALTER TABLE devices DROP COLUMN details;
ALTER TABLE devices ADD COLUMN used_at INTEGER NOT NULL DEFAULT 0;
