-- What a request with an id of its own has stored: phones send a text again when its answer got lost.
CREATE TABLE sent_texts (
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  kind TEXT NOT NULL,
  request_id TEXT NOT NULL,
  stored_id INTEGER NOT NULL,
  PRIMARY KEY (member_id, kind, request_id)
) STRICT, WITHOUT ROWID;
