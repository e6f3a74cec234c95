-- Cards that mention a mask were still found by the name that it had before. What they say is put together again as people read it.
WITH RECURSIVE readable (card_id, text) AS (
  SELECT id, title || char(10) || description FROM cards WHERE instr(title || description, char(2) || '-')
  UNION ALL
  SELECT card_id, substr(text, 1, instr(text, char(2)) - 1) || '@'
      || coalesce((SELECT name FROM identities WHERE id = CAST(substr(text, instr(text, char(2)) + 1) AS INTEGER)), '')
      || substr(text, instr(text, char(3)) + 1)
    FROM readable WHERE instr(text, char(2))
)
UPDATE cards SET search_text = fold(text || char(10) || coalesce((
    SELECT group_concat('#' || hashtags.name, ' ') FROM card_hashtags JOIN hashtags ON hashtags.id = hashtag_id
    WHERE card_hashtags.card_id = cards.id
  ), '') || char(10) || (SELECT name FROM identities WHERE identities.id = author_id))
  FROM readable WHERE readable.card_id = cards.id AND NOT instr(text, char(2));
