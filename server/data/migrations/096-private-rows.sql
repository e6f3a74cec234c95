-- What other members see of whose card, by its role. A community with a single role shows the same of everybody.
CREATE VIEW shown_fields AS
  SELECT members.id AS member_id, field.value ->> 'key' AS key
  FROM members JOIN settings AS labels ON labels.name = 'labels'
    JOIN json_each(labels.value, '$.fields') AS role
      ON role.key = iif(json_array_length(labels.value, '$.roles') = 1, labels.value ->> '$.roles[0].value', membership_role)
    JOIN json_each(role.value) AS field ON field.value ->> 'visible' = 1;

-- Nobody is found by the rest: a search for a town told who lives there.
DROP TRIGGER member_moved;
DROP VIEW listed_members;
CREATE VIEW listed_members AS
  SELECT name = '' AS nameless, fold(name) AS name, member_id,
    iif('attribute_1' IN (SELECT key FROM shown_fields WHERE member_id = members.id), fold(attribute_2), '') AS company_name,
    iif('designation' IN (SELECT key FROM shown_fields WHERE member_id = members.id), fold(designation), '') AS designation,
    iif('location' IN (SELECT key FROM shown_fields WHERE member_id = members.id),
      fold(display_location || ' ' || city || ' ' || country), '') AS location
  FROM identities JOIN members ON members.id = identities.id
  WHERE status = 'active' AND is_profile_complete = 1;
CREATE TRIGGER member_moved
AFTER UPDATE OF display_location, city, country, membership_role, status, is_profile_complete ON members BEGIN
  DELETE FROM directory WHERE member_id = NEW.id;
  INSERT INTO directory SELECT * FROM listed_members WHERE member_id = NEW.id;
END;
CREATE TRIGGER labels_begun AFTER INSERT ON settings WHEN NEW.name = 'labels' BEGIN
  DELETE FROM directory;
  INSERT INTO directory SELECT * FROM listed_members;
END;
CREATE TRIGGER labels_changed AFTER UPDATE ON settings WHEN NEW.name = 'labels' BEGIN
  DELETE FROM directory;
  INSERT INTO directory SELECT * FROM listed_members;
END;
DELETE FROM directory;
INSERT INTO directory SELECT * FROM listed_members;
