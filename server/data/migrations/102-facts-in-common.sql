-- A mask tells only what enough members have in common with the one behind it.
CREATE INDEX members_alike ON members (gender, membership_role, country) WHERE status = 'active' AND is_profile_complete = 1;
