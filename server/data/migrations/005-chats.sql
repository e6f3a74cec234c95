-- The one chat between two identities; the smaller id stands first.
CREATE TABLE chats (
  id INTEGER PRIMARY KEY,
  first_id INTEGER NOT NULL REFERENCES identities,
  second_id INTEGER NOT NULL REFERENCES identities,
  channel TEXT NOT NULL UNIQUE,
  first_read_id INTEGER NOT NULL DEFAULT 0,   -- the last message that each of them has read
  second_read_id INTEGER NOT NULL DEFAULT 0,
  demo INTEGER NOT NULL DEFAULT 0,
  UNIQUE (first_id, second_id),
  CHECK (first_id < second_id)
) STRICT;
CREATE INDEX chats_second ON chats (second_id);

-- Of a chat between two, or of a zone's chat.
CREATE TABLE messages (
  id INTEGER PRIMARY KEY,
  chat_id INTEGER REFERENCES chats ON DELETE CASCADE,
  zone_id INTEGER REFERENCES zones ON DELETE CASCADE,
  sender_id INTEGER NOT NULL REFERENCES identities,
  message TEXT NOT NULL,
  attachments TEXT NOT NULL DEFAULT '[]',  -- JSON
  link_preview TEXT,                     -- JSON
  in_reply_to INTEGER REFERENCES messages,
  sent_at INTEGER NOT NULL,
  deleted_at INTEGER,
  CHECK ((chat_id IS NULL) <> (zone_id IS NULL))
) STRICT;
CREATE INDEX messages_chat ON messages (chat_id, id DESC) WHERE chat_id IS NOT NULL;
CREATE INDEX messages_zone ON messages (zone_id, id DESC) WHERE zone_id IS NOT NULL;

-- The text is made when the notification is read, in the reader's language.
CREATE TABLE notifications (
  id INTEGER PRIMARY KEY,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  cause TEXT NOT NULL,
  actor_id INTEGER REFERENCES identities,   -- null where the actor stays unnamed
  card_id INTEGER REFERENCES cards ON DELETE CASCADE,
  zone_id INTEGER REFERENCES zones ON DELETE CASCADE,
  created_at INTEGER NOT NULL,
  unread INTEGER NOT NULL DEFAULT 1
) STRICT;
CREATE INDEX notifications_member ON notifications (member_id, created_at DESC, id DESC);
CREATE INDEX notifications_card ON notifications (card_id) WHERE card_id IS NOT NULL;
