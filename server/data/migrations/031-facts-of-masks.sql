-- What a mask tells of its member is kept as it was when the mask was saved. If both changed at once, everybody would know
-- whose mask it is.
ALTER TABLE identities ADD COLUMN mask_gender TEXT;
ALTER TABLE identities ADD COLUMN mask_country TEXT;
ALTER TABLE identities ADD COLUMN mask_role TEXT;
UPDATE identities SET (mask_gender, mask_country, mask_role) =
  (SELECT gender, country, membership_role FROM members WHERE members.id = member_id)
  WHERE id < 0;
