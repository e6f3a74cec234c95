-- The same directory with all texts of a member in one: a search reads that alone to find whoever has the word anywhere.
DROP TABLE directory;
CREATE TABLE directory (
  nameless INTEGER NOT NULL,
  name TEXT NOT NULL,
  member_id INTEGER NOT NULL UNIQUE REFERENCES members ON DELETE CASCADE,
  company_name TEXT NOT NULL,
  designation TEXT NOT NULL,
  location TEXT NOT NULL,
  texts TEXT NOT NULL AS (name || char(10) || company_name || char(10) || designation || char(10) || location) STORED,
  PRIMARY KEY (nameless, name, member_id)
) STRICT, WITHOUT ROWID;

INSERT INTO directory SELECT * FROM listed_members;
