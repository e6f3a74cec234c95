-- Since when nothing shows a file. The indexes find what shows one, without a look at everything that was ever written.
ALTER TABLE uploads ADD COLUMN unused_since INTEGER;
CREATE INDEX cards_with_files ON cards (id) WHERE (attachments <> '[]' OR cover_image IS NOT NULL) AND deleted_at IS NULL;
CREATE INDEX comments_with_files ON comments (id) WHERE attachments <> '[]';
CREATE INDEX messages_with_files ON messages (id) WHERE attachments <> '[]';
