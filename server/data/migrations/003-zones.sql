CREATE TABLE zones (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL,
  description TEXT NOT NULL DEFAULT '',
  zone_type TEXT NOT NULL CHECK (zone_type IN ('PUBLIC', 'PRIVATE')),
  zone_meta_type TEXT,
  position INTEGER NOT NULL DEFAULT 0,
  thumbnail_image TEXT,
  image TEXT,
  landscape_image TEXT,
  master_invite_attachment TEXT,
  members_count INTEGER NOT NULL DEFAULT 0,   -- kept by triggers
  member_limit INTEGER NOT NULL DEFAULT 50,
  created_at INTEGER NOT NULL,
  expires_at TEXT,                       -- the phone's time: YYYY-MM-DD HH:MM:SS
  approval_status TEXT,
  content_sharable INTEGER NOT NULL DEFAULT 1,
  pinned_card_id INTEGER,
  channel TEXT NOT NULL UNIQUE,
  invite_code TEXT NOT NULL UNIQUE COLLATE NOCASE,
  video_room TEXT,
  deleted_at INTEGER,
  demo INTEGER NOT NULL DEFAULT 0
) STRICT;
CREATE INDEX zones_public ON zones (zone_type, position, name) WHERE deleted_at IS NULL;

CREATE TABLE zone_members (
  zone_id INTEGER NOT NULL REFERENCES zones ON DELETE CASCADE,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  is_founder INTEGER NOT NULL DEFAULT 0,
  is_leader INTEGER NOT NULL DEFAULT 0,
  muted INTEGER NOT NULL DEFAULT 0,
  joined_at INTEGER NOT NULL,
  cards_seen_at INTEGER NOT NULL DEFAULT 0,
  tags_seen_at INTEGER NOT NULL DEFAULT 0,
  read_message_id INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (zone_id, member_id)
) STRICT, WITHOUT ROWID;
CREATE INDEX zone_members_member ON zone_members (member_id);
CREATE INDEX zone_members_roles ON zone_members (zone_id) WHERE is_founder = 1 OR is_leader = 1;

CREATE TRIGGER zone_joined AFTER INSERT ON zone_members BEGIN
  UPDATE zones SET members_count = members_count + 1 WHERE id = NEW.zone_id;
END;
CREATE TRIGGER zone_left AFTER DELETE ON zone_members BEGIN
  UPDATE zones SET members_count = members_count - 1 WHERE id = OLD.zone_id;
END;

-- A zone sorts its tags into work and life by itself, whatever the tag's own category.
CREATE TABLE zone_hashtags (
  zone_id INTEGER NOT NULL REFERENCES zones ON DELETE CASCADE,
  hashtag_id INTEGER NOT NULL REFERENCES hashtags ON DELETE CASCADE,
  category TEXT NOT NULL CHECK (category IN ('WORK', 'LIFE', 'BOTH')),
  added_by INTEGER REFERENCES members ON DELETE SET NULL,
  added_at INTEGER NOT NULL,
  PRIMARY KEY (zone_id, hashtag_id)
) STRICT, WITHOUT ROWID;

CREATE TABLE leader_follows (
  zone_id INTEGER NOT NULL REFERENCES zones ON DELETE CASCADE,
  leader_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  PRIMARY KEY (zone_id, leader_id, member_id)
) STRICT, WITHOUT ROWID;
CREATE INDEX leader_follows_member ON leader_follows (member_id, zone_id, leader_id);

-- Addresses of nobody yet. The zone opens at their first sign-in.
CREATE TABLE invitations (
  user_name TEXT NOT NULL,
  zone_id INTEGER NOT NULL REFERENCES zones ON DELETE CASCADE,
  invited_at INTEGER NOT NULL,
  PRIMARY KEY (user_name, zone_id)
) STRICT, WITHOUT ROWID;

CREATE TABLE pending_actions (
  id INTEGER PRIMARY KEY,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  action TEXT NOT NULL,
  zone_id INTEGER REFERENCES zones ON DELETE CASCADE,
  handed_out INTEGER NOT NULL DEFAULT 0
) STRICT;
CREATE INDEX pending_actions_member ON pending_actions (member_id, id);

CREATE TABLE meetings (
  id INTEGER PRIMARY KEY,
  zone_id INTEGER NOT NULL REFERENCES zones ON DELETE CASCADE,
  host_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  code TEXT NOT NULL,
  topic TEXT NOT NULL,
  started_at INTEGER NOT NULL
) STRICT;
