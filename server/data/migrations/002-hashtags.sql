CREATE TABLE hashtags (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL,                    -- as it was first written
  folded TEXT NOT NULL UNIQUE,           -- lower case: what tells tags apart
  category TEXT NOT NULL DEFAULT '' CHECK (category IN ('', 'WORK', 'LIFE', 'BOTH')),
  created_by INTEGER REFERENCES members ON DELETE SET NULL,
  created_at INTEGER NOT NULL,
  followers_count INTEGER NOT NULL DEFAULT 0,   -- kept by triggers
  public_cards INTEGER NOT NULL DEFAULT 0       -- kept by triggers: cards that everybody may see
) STRICT;
CREATE INDEX hashtags_by_followers ON hashtags (followers_count DESC, name);
CREATE INDEX hashtags_by_age ON hashtags (created_at DESC);
CREATE INDEX hashtags_by_cards ON hashtags (public_cards DESC, name);
CREATE INDEX hashtags_creator ON hashtags (created_by);

CREATE TABLE hashtag_follows (
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  hashtag_id INTEGER NOT NULL REFERENCES hashtags ON DELETE CASCADE,
  followed_at INTEGER NOT NULL,
  PRIMARY KEY (member_id, hashtag_id)
) STRICT, WITHOUT ROWID;
CREATE INDEX hashtag_follows_tag ON hashtag_follows (hashtag_id);

CREATE TRIGGER hashtag_followed AFTER INSERT ON hashtag_follows BEGIN
  UPDATE hashtags SET followers_count = followers_count + 1 WHERE id = NEW.hashtag_id;
END;
CREATE TRIGGER hashtag_unfollowed AFTER DELETE ON hashtag_follows BEGIN
  UPDATE hashtags SET followers_count = followers_count - 1 WHERE id = OLD.hashtag_id;
END;

-- Plain names, not tags: nobody sees them but their member.
CREATE TABLE interests (
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  kind TEXT NOT NULL CHECK (kind IN ('alert', 'interest')),
  position INTEGER NOT NULL,
  name TEXT NOT NULL,
  PRIMARY KEY (member_id, kind, position)
) STRICT, WITHOUT ROWID;

CREATE TABLE interest_categories (
  position INTEGER PRIMARY KEY,
  name TEXT NOT NULL,
  hashtags TEXT NOT NULL                 -- JSON: [{name, pretty_name}]
) STRICT;
