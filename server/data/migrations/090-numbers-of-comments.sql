-- A deleted comment's number is given to no other one. Phones may still show it, and what they answer would land under
-- that other one, on whichever card it is.
CREATE TABLE numbered_comments (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  card_id INTEGER NOT NULL REFERENCES cards ON DELETE CASCADE,
  parent_id INTEGER REFERENCES numbered_comments ON DELETE CASCADE,
  author_id INTEGER NOT NULL REFERENCES identities,
  description TEXT NOT NULL,
  attachments TEXT NOT NULL DEFAULT '[]',  -- JSON
  link_preview TEXT,                     -- JSON
  created_at INTEGER NOT NULL
) STRICT;
INSERT INTO numbered_comments SELECT * FROM comments ORDER BY id;

-- The former table takes its reactions with it.
CREATE TEMP TABLE kept_reactions AS SELECT * FROM comment_reactions;
DROP TABLE comments;
ALTER TABLE numbered_comments RENAME TO comments;
INSERT INTO comment_reactions SELECT * FROM kept_reactions;
DROP TABLE kept_reactions;

CREATE INDEX comments_card ON comments (card_id, id);
CREATE INDEX comments_parent ON comments (parent_id) WHERE parent_id IS NOT NULL;
CREATE INDEX comments_author ON comments (author_id);
CREATE INDEX comments_with_files ON comments (id) WHERE attachments <> '[]';
