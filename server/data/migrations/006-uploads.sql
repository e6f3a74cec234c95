-- Places for one upload each. The bytes lie in the uploads folder under the same name.
CREATE TABLE uploads (
  name TEXT PRIMARY KEY,
  content_type TEXT NOT NULL,
  as_download INTEGER NOT NULL DEFAULT 0,
  expires_at INTEGER,                    -- null once the bytes are there
  created_at INTEGER NOT NULL
) STRICT, WITHOUT ROWID;
