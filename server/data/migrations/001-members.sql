-- Times are whole milliseconds since 1970. Columns named "demo" are 1 while nobody has touched a record of the
-- demo community: such records keep their age when the server starts again later.

CREATE TABLE settings (
  name TEXT PRIMARY KEY,
  value TEXT NOT NULL                    -- JSON
) STRICT, WITHOUT ROWID;

CREATE TABLE members (
  id INTEGER PRIMARY KEY,
  email TEXT COLLATE NOCASE,
  status TEXT NOT NULL DEFAULT 'active' CHECK (status IN ('active', 'suspended', 'deleted')),
  created_at INTEGER NOT NULL,
  membership_role TEXT NOT NULL DEFAULT '',
  gender TEXT NOT NULL DEFAULT '',
  dob TEXT NOT NULL DEFAULT '',          -- a date without zone, YYYY-MM-DD
  display_location TEXT NOT NULL DEFAULT '',
  city TEXT NOT NULL DEFAULT '',
  country TEXT NOT NULL DEFAULT '',
  address TEXT,                          -- JSON, the place as it was chosen
  zip_code TEXT NOT NULL DEFAULT '',
  income TEXT NOT NULL DEFAULT '',
  language TEXT NOT NULL DEFAULT 'english',
  access_control TEXT NOT NULL DEFAULT '',
  avatar_toggle INTEGER NOT NULL DEFAULT 0,
  is_profile_complete INTEGER NOT NULL DEFAULT 0,
  is_first_time INTEGER NOT NULL DEFAULT 1,
  is_grow_ur_network_popup_on INTEGER NOT NULL DEFAULT 1,
  notification_config TEXT,              -- JSON, null until first saved
  new_notification_count INTEGER NOT NULL DEFAULT 0,
  profile_views INTEGER NOT NULL DEFAULT 0,
  feed_seen_at INTEGER,                  -- when page 1 of the feed was last read
  feed_new_count INTEGER NOT NULL DEFAULT 0,
  channel TEXT NOT NULL UNIQUE
) STRICT;
CREATE UNIQUE INDEX members_email ON members (email) WHERE email IS NOT NULL;

-- As whom a member appears. The member's own identity has the member's id, the mask has its negative:
-- abs(id) is the owner, and no identity can belong to anybody else.
CREATE TABLE identities (
  id INTEGER PRIMARY KEY,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE CHECK (member_id = abs(id)),
  public_id TEXT NOT NULL UNIQUE,        -- what other members get as the id
  name TEXT NOT NULL DEFAULT '',
  image TEXT,
  designation TEXT NOT NULL DEFAULT '',
  mobile_number TEXT NOT NULL DEFAULT '',
  attribute_1 TEXT NOT NULL DEFAULT '',
  attribute_2 TEXT NOT NULL DEFAULT '',
  attribute_3 TEXT NOT NULL DEFAULT '',
  attribute_4 TEXT NOT NULL DEFAULT '',
  attribute_5 TEXT NOT NULL DEFAULT '',
  attribute_6 TEXT NOT NULL DEFAULT '',
  attribute_7 TEXT NOT NULL DEFAULT '',
  invite_code TEXT NOT NULL UNIQUE
) STRICT;
CREATE INDEX identities_member ON identities (member_id);
-- A number signs in one member; what stands on a mask's card is free text.
CREATE UNIQUE INDEX identities_number ON identities (mobile_number) WHERE id > 0 AND mobile_number <> '';

CREATE TABLE blocks (
  identity_id INTEGER NOT NULL REFERENCES identities ON DELETE CASCADE,
  blocked_id INTEGER NOT NULL REFERENCES identities ON DELETE CASCADE,
  PRIMARY KEY (identity_id, blocked_id)
) STRICT, WITHOUT ROWID;

-- One session, two tokens: both hold the same secret, of which only the hash is kept.
CREATE TABLE sessions (
  id INTEGER PRIMARY KEY,
  secret_hash TEXT NOT NULL UNIQUE,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  created_at INTEGER NOT NULL
) STRICT;
CREATE INDEX sessions_member ON sessions (member_id);

CREATE TABLE sign_in_codes (
  user_name TEXT PRIMARY KEY,
  code_hash TEXT NOT NULL,
  expires_at INTEGER NOT NULL
) STRICT, WITHOUT ROWID;

CREATE TABLE sign_in_tries (
  user_name TEXT NOT NULL,
  tried_at INTEGER NOT NULL
) STRICT;
CREATE INDEX sign_in_tries_user ON sign_in_tries (user_name, tried_at);

-- Who may sign in with the code of the demo community.
CREATE TABLE demo_accounts (user_name TEXT PRIMARY KEY) STRICT, WITHOUT ROWID;

CREATE TABLE devices (
  device_id TEXT PRIMARY KEY,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  session_id INTEGER NOT NULL REFERENCES sessions ON DELETE CASCADE,
  platform TEXT NOT NULL DEFAULT '',
  details TEXT NOT NULL DEFAULT '{}'     -- JSON
) STRICT, WITHOUT ROWID;
CREATE INDEX devices_member ON devices (member_id);
CREATE INDEX devices_session ON devices (session_id);

-- What members write to those who run the community: feedback, approval requests, large groups.
CREATE TABLE requests (
  id INTEGER PRIMARY KEY,
  kind TEXT NOT NULL,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  content TEXT NOT NULL,                 -- JSON
  created_at INTEGER NOT NULL
) STRICT;
