CREATE TABLE cards (
  id INTEGER PRIMARY KEY,
  type TEXT NOT NULL CHECK (type IN ('Story.Post', 'Story.Poll', 'Story.Review', 'Story.Discover', 'Story.Article')),
  author_id INTEGER NOT NULL REFERENCES identities,
  published_at INTEGER NOT NULL,
  title TEXT NOT NULL,
  description TEXT NOT NULL DEFAULT '',
  search_text TEXT NOT NULL DEFAULT '',  -- title and description as read, in lower case
  attachments TEXT NOT NULL DEFAULT '[]',  -- JSON
  link_preview TEXT,                     -- JSON
  zone_id INTEGER REFERENCES zones,
  private_zone_id INTEGER REFERENCES zones,  -- the same, if its members alone may see the card
  audience TEXT CHECK (audience IN ('allmembers', 'allfollowers')),
  target_method TEXT NOT NULL DEFAULT 'everyone',
  target_values TEXT NOT NULL DEFAULT '""',  -- JSON
  original_card_id INTEGER REFERENCES cards,
  shares INTEGER NOT NULL DEFAULT 0,
  channel TEXT NOT NULL UNIQUE,
  poll_type TEXT CHECK (poll_type IN ('poll', 'recommend')),
  review_type TEXT CHECK (review_type IN ('give_feedback', 'get_feedback')),
  link TEXT,
  domain TEXT,
  cover_image TEXT,
  deleted_at INTEGER,
  demo INTEGER NOT NULL DEFAULT 0
) STRICT;
CREATE INDEX cards_newest ON cards (published_at DESC, id DESC) WHERE deleted_at IS NULL;
CREATE INDEX cards_author ON cards (author_id, published_at DESC);
CREATE INDEX cards_zone ON cards (zone_id, published_at DESC) WHERE zone_id IS NOT NULL;
CREATE INDEX cards_private_zone ON cards (private_zone_id) WHERE private_zone_id IS NOT NULL;
CREATE INDEX cards_original ON cards (original_card_id) WHERE original_card_id IS NOT NULL;

CREATE TABLE card_hashtags (
  card_id INTEGER NOT NULL REFERENCES cards ON DELETE CASCADE,
  position INTEGER NOT NULL,
  hashtag_id INTEGER NOT NULL REFERENCES hashtags,
  PRIMARY KEY (card_id, hashtag_id)
) STRICT, WITHOUT ROWID;
CREATE INDEX card_hashtags_tag ON card_hashtags (hashtag_id, card_id DESC);

CREATE TRIGGER card_tagged AFTER INSERT ON card_hashtags BEGIN
  UPDATE hashtags SET public_cards = public_cards + 1 WHERE id = NEW.hashtag_id
    AND EXISTS (SELECT 1 FROM cards WHERE id = NEW.card_id AND private_zone_id IS NULL AND deleted_at IS NULL);
END;
CREATE TRIGGER card_deleted AFTER UPDATE OF deleted_at ON cards
WHEN OLD.deleted_at IS NULL AND NEW.deleted_at IS NOT NULL AND NEW.private_zone_id IS NULL BEGIN
  UPDATE hashtags SET public_cards = public_cards - 1
    WHERE id IN (SELECT hashtag_id FROM card_hashtags WHERE card_id = NEW.id);
END;

CREATE TABLE card_reactions (
  card_id INTEGER NOT NULL REFERENCES cards ON DELETE CASCADE,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  reaction TEXT NOT NULL CHECK (reaction IN ('LIKE', 'DISLIKE')),
  PRIMARY KEY (card_id, member_id)
) STRICT, WITHOUT ROWID;

CREATE TABLE poll_options (
  id INTEGER PRIMARY KEY,
  card_id INTEGER NOT NULL REFERENCES cards ON DELETE CASCADE,
  author_id INTEGER NOT NULL REFERENCES identities,
  name TEXT NOT NULL
) STRICT;
CREATE INDEX poll_options_card ON poll_options (card_id, id);

CREATE TABLE poll_votes (
  option_id INTEGER NOT NULL REFERENCES poll_options ON DELETE CASCADE,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  PRIMARY KEY (option_id, member_id)
) STRICT, WITHOUT ROWID;

CREATE TABLE ratings (
  card_id INTEGER NOT NULL REFERENCES cards ON DELETE CASCADE,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  value INTEGER CHECK (value BETWEEN 0 AND 10),   -- null: not sure
  PRIMARY KEY (card_id, member_id)
) STRICT, WITHOUT ROWID;

CREATE TABLE discover_results (
  card_id INTEGER NOT NULL REFERENCES cards ON DELETE CASCADE,
  position INTEGER NOT NULL,
  title TEXT NOT NULL,
  link TEXT NOT NULL,
  domain TEXT NOT NULL,
  excerpt TEXT NOT NULL,
  cover_image TEXT,
  PRIMARY KEY (card_id, position)
) STRICT, WITHOUT ROWID;

-- Taken out of one member's feed.
CREATE TABLE hidden_cards (
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  card_id INTEGER NOT NULL REFERENCES cards ON DELETE CASCADE,
  PRIMARY KEY (member_id, card_id)
) STRICT, WITHOUT ROWID;

CREATE TABLE abuse_reports (
  card_id INTEGER NOT NULL REFERENCES cards ON DELETE CASCADE,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  reported_at INTEGER NOT NULL,
  PRIMARY KEY (card_id, member_id)
) STRICT, WITHOUT ROWID;

-- A reply is a comment with a parent.
CREATE TABLE comments (
  id INTEGER PRIMARY KEY,
  card_id INTEGER NOT NULL REFERENCES cards ON DELETE CASCADE,
  parent_id INTEGER REFERENCES comments ON DELETE CASCADE,
  author_id INTEGER NOT NULL REFERENCES identities,
  description TEXT NOT NULL,
  attachments TEXT NOT NULL DEFAULT '[]',  -- JSON
  link_preview TEXT,                     -- JSON
  created_at INTEGER NOT NULL
) STRICT;
CREATE INDEX comments_card ON comments (card_id, id);
CREATE INDEX comments_parent ON comments (parent_id) WHERE parent_id IS NOT NULL;
CREATE INDEX comments_author ON comments (author_id);

CREATE TABLE comment_reactions (
  comment_id INTEGER NOT NULL REFERENCES comments ON DELETE CASCADE,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  reaction TEXT NOT NULL CHECK (reaction IN ('LIKE', 'DISLIKE')),
  PRIMARY KEY (comment_id, member_id)
) STRICT, WITHOUT ROWID;

CREATE TABLE flash_cards (
  id INTEGER PRIMARY KEY,
  position INTEGER NOT NULL,
  content TEXT NOT NULL                  -- JSON: the other fields of the record
) STRICT;

CREATE TABLE removed_flash_cards (
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  flash_card_id INTEGER NOT NULL REFERENCES flash_cards ON DELETE CASCADE,
  PRIMARY KEY (member_id, flash_card_id)
) STRICT, WITHOUT ROWID;

CREATE TABLE quiz_cards (
  id INTEGER PRIMARY KEY,
  title TEXT NOT NULL,
  qcard_type TEXT NOT NULL CHECK (qcard_type IN ('BLANK', 'MRQ')),
  options TEXT NOT NULL DEFAULT '[]'     -- JSON
) STRICT;

CREATE TABLE quiz_answers (
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  quiz_card_id INTEGER NOT NULL REFERENCES quiz_cards ON DELETE CASCADE,
  PRIMARY KEY (member_id, quiz_card_id)
) STRICT, WITHOUT ROWID;
