-- What the server brings along is kept in both languages, what a community has typed itself as it stands.
UPDATE settings SET value =
  replace(replace(replace(replace(replace(value,
    '"label":"Member"', '"label":{"english":"Member","hindi":"सदस्य"}'),
    '"label":"Name"', '"label":{"english":"Name","hindi":"नाम"}'),
    '"label":"Location"', '"label":{"english":"Location","hindi":"लोकेशन"}'),
    '"label":"Position"', '"label":{"english":"Position","hindi":"पद"}'),
    '"label":"Company"', '"label":{"english":"Company","hindi":"कंपनी"}')
  WHERE name = 'labels';

-- The same for questions, whose title is JSON from now on.
UPDATE quiz_cards SET title = json_quote(title);
