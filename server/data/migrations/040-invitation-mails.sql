-- Who was invited by e-mail today, and by whom: nobody is to be flooded in the name of the community.
CREATE TABLE invitation_mails (
  user_name TEXT PRIMARY KEY,
  member_id INTEGER NOT NULL REFERENCES members (id),
  sent_at INTEGER NOT NULL
) STRICT, WITHOUT ROWID;
