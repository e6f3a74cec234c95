-- Letters with two codings, as many of Hindi have, are found by each of them: what searches compare is made anew.
UPDATE cards SET search_text = fold(search_text) WHERE search_text <> fold(search_text);

-- Tags that differ in nothing else become one. The counts follow from what the first one gets.
CREATE TEMP TABLE twins AS
  SELECT * FROM (SELECT id, min(id) OVER (PARTITION BY fold(folded)) AS first_id FROM hashtags) WHERE id <> first_id;
INSERT INTO hashtag_follows (member_id, hashtag_id, followed_at, masked)
  SELECT member_id, first_id, min(followed_at), min(masked) FROM hashtag_follows JOIN twins ON twins.id = hashtag_id
  WHERE NOT EXISTS (SELECT 1 FROM hashtag_follows AS own WHERE own.member_id = hashtag_follows.member_id AND own.hashtag_id = first_id)
  GROUP BY member_id, first_id;
INSERT INTO card_hashtags (card_id, position, hashtag_id)
  SELECT card_id, min(position), first_id FROM card_hashtags JOIN twins ON twins.id = hashtag_id
  WHERE NOT EXISTS (SELECT 1 FROM card_hashtags AS own WHERE own.card_id = card_hashtags.card_id AND own.hashtag_id = first_id)
  GROUP BY card_id, first_id;
INSERT INTO zone_hashtags (zone_id, hashtag_id, category, added_by, added_at)
  SELECT zone_id, first_id, category, added_by, min(added_at) FROM zone_hashtags JOIN twins ON twins.id = hashtag_id
  WHERE NOT EXISTS (SELECT 1 FROM zone_hashtags AS own WHERE own.zone_id = zone_hashtags.zone_id AND own.hashtag_id = first_id)
  GROUP BY zone_id, first_id;
DELETE FROM card_hashtags WHERE hashtag_id IN (SELECT id FROM twins);
DELETE FROM hashtags WHERE id IN (SELECT id FROM twins);
DROP TABLE twins;
UPDATE hashtags SET folded = fold(folded) WHERE folded <> fold(folded);

-- People are found by what a list says of them: "Pune, India" as well as "Pune India". Commas count on neither side.
DROP VIEW listed_members;
CREATE VIEW listed_members AS
  SELECT name = '' AS nameless, replace(fold(name), ',', '') AS name, member_id,
    iif('attribute_1' IN (SELECT key FROM shown_fields WHERE member_id = members.id), replace(fold(attribute_2), ',', ''), '') AS company_name,
    iif('designation' IN (SELECT key FROM shown_fields WHERE member_id = members.id), replace(fold(designation), ',', ''), '') AS designation,
    iif('location' IN (SELECT key FROM shown_fields WHERE member_id = members.id),
      replace(fold(display_location || ' ' || city || ' ' || country), ',', ''), '') AS location
  FROM identities JOIN members ON members.id = identities.id
  WHERE status = 'active' AND is_profile_complete = 1;
DELETE FROM directory;
INSERT INTO directory SELECT * FROM listed_members;
