-- Communities that began without it ask for the company on the membership card, and showed it on no profile.
UPDATE settings SET value = json_insert(value, '$.show_extra_fields', 1) WHERE name = 'config';
