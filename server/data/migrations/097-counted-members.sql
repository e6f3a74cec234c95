-- A zone counts the members whom it lists: who is suspended or has left is neither shown there nor reads anything.
DROP TRIGGER zone_joined;
DROP TRIGGER zone_left;
CREATE TRIGGER zone_joined AFTER INSERT ON zone_members
WHEN 'active' = (SELECT status FROM members WHERE id = NEW.member_id) BEGIN
  UPDATE zones SET members_count = members_count + 1 WHERE id = NEW.zone_id;
END;
CREATE TRIGGER zone_left AFTER DELETE ON zone_members
WHEN 'active' = (SELECT status FROM members WHERE id = OLD.member_id) BEGIN
  UPDATE zones SET members_count = members_count - 1 WHERE id = OLD.zone_id;
END;
CREATE TRIGGER member_suspended AFTER UPDATE OF status ON members WHEN (OLD.status = 'active') <> (NEW.status = 'active') BEGIN
  UPDATE zones SET members_count = members_count + iif(NEW.status = 'active', 1, -1)
    WHERE id IN (SELECT zone_id FROM zone_members WHERE member_id = NEW.id);
END;
-- Afterwards nobody could tell whether the member counted.
CREATE TRIGGER member_erased BEFORE DELETE ON members BEGIN
  DELETE FROM zone_members WHERE member_id = OLD.id;
END;
UPDATE zones SET members_count = (
  SELECT count(*) FROM zone_members JOIN members ON members.id = member_id WHERE zone_id = zones.id AND status = 'active'
);
