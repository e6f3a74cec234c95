-- Where somebody adds a second role, new members have to be asked for theirs: their card stayed empty, and nobody could join.
UPDATE settings SET value = json_insert(value, '$.multiple_memberships_enabled', 1) WHERE name = 'config';
