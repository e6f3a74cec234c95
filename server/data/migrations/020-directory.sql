-- Where people are searched: active members in the order of lists, who has no name last, with their texts in small letters.
CREATE TABLE directory (
  nameless INTEGER NOT NULL,
  name TEXT NOT NULL,
  member_id INTEGER NOT NULL UNIQUE REFERENCES members ON DELETE CASCADE,
  company_name TEXT NOT NULL,
  designation TEXT NOT NULL,
  location TEXT NOT NULL,
  PRIMARY KEY (nameless, name, member_id)
) STRICT, WITHOUT ROWID;

CREATE VIEW listed_members AS
  SELECT name = '' AS nameless, fold(name) AS name, member_id, fold(attribute_2) AS company_name,
    fold(designation) AS designation, fold(display_location || ' ' || city || ' ' || country) AS location
  FROM identities JOIN members ON members.id = identities.id
  WHERE status = 'active';

CREATE TRIGGER member_listed AFTER INSERT ON identities WHEN NEW.id > 0 BEGIN
  INSERT INTO directory SELECT * FROM listed_members WHERE member_id = NEW.id;
END;
CREATE TRIGGER member_renamed AFTER UPDATE OF name, designation, attribute_2 ON identities WHEN NEW.id > 0 BEGIN
  DELETE FROM directory WHERE member_id = NEW.id;
  INSERT INTO directory SELECT * FROM listed_members WHERE member_id = NEW.id;
END;
CREATE TRIGGER member_moved AFTER UPDATE OF display_location, city, country, status ON members BEGIN
  DELETE FROM directory WHERE member_id = NEW.id;
  INSERT INTO directory SELECT * FROM listed_members WHERE member_id = NEW.id;
END;

INSERT INTO directory SELECT * FROM listed_members;
