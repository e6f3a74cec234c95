-- Who has only signed in is no member yet: they are listed, and in the zones they were invited to, once their card is saved.
DROP TRIGGER member_moved;
DROP VIEW listed_members;
CREATE VIEW listed_members AS
  SELECT name = '' AS nameless, fold(name) AS name, member_id, fold(attribute_2) AS company_name,
    fold(designation) AS designation, fold(display_location || ' ' || city || ' ' || country) AS location
  FROM identities JOIN members ON members.id = identities.id
  WHERE status = 'active' AND is_profile_complete = 1;
CREATE TRIGGER member_moved
AFTER UPDATE OF display_location, city, country, status, is_profile_complete ON members BEGIN
  DELETE FROM directory WHERE member_id = NEW.id;
  INSERT INTO directory SELECT * FROM listed_members WHERE member_id = NEW.id;
END;
DELETE FROM directory WHERE member_id IN (SELECT id FROM members WHERE is_profile_complete = 0);

INSERT OR IGNORE INTO invitations
  SELECT coalesce(email, phone), zone_id, joined_at FROM zone_members JOIN members ON members.id = member_id
  WHERE is_profile_complete = 0 AND coalesce(email, phone) IS NOT NULL;
DELETE FROM pending_actions WHERE member_id IN (SELECT id FROM members WHERE is_profile_complete = 0);
DELETE FROM zone_members WHERE member_id IN (SELECT id FROM members WHERE is_profile_complete = 0);
