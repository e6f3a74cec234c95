-- email and phone open the account. What a member writes on card or profile is only shown until its owner has opened
-- the link sent there, so the same number may stand on several cards.
ALTER TABLE members ADD COLUMN phone TEXT;
ALTER TABLE members ADD COLUMN new_email TEXT;   -- written in place of email, but not proven yet
DROP INDEX identities_number;
UPDATE members SET phone = (
  SELECT mobile_number FROM identities
  WHERE identities.id = members.id AND mobile_number GLOB '+[0-9]*-[0-9]*' AND mobile_number NOT GLOB '*[^-+0-9]*'
);
CREATE UNIQUE INDEX members_phone ON members (phone) WHERE phone IS NOT NULL;

CREATE TABLE confirmations (
  link_hash TEXT PRIMARY KEY,
  member_id INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
  user_name TEXT NOT NULL,
  expires_at INTEGER NOT NULL,
  UNIQUE (member_id, user_name)
) STRICT, WITHOUT ROWID;
