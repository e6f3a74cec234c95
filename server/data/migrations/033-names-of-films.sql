-- The address of a film held the name that its file had on the phone, and told who had sent it, also under a mask. The
-- token at its end finds the film alone, so it takes the name's place.
CREATE TEMP VIEW films AS
  SELECT place, row, json_group_array(json(CASE WHEN url LIKE '/v0/b/%!%2F%?alt=media&token=%' ESCAPE '!'
      THEN json_set(value, '$.url',
        substr(url, 1, instr(url, '%2F') + 2) || substr(url, instr(url, 'token=') + 6) || substr(url, instr(url, '?')))
      ELSE value END)) AS attachments
    FROM (
      SELECT place, row, value, value ->> '$.url' AS url FROM (
        SELECT 'card' AS place, id AS row, attachments FROM cards
        UNION ALL SELECT 'comment', id, attachments FROM comments
        UNION ALL SELECT 'message', id, attachments FROM messages
      ), json_each(attachments) WHERE attachments LIKE '%/v0/b/%' ORDER BY place, row, key
    ) GROUP BY place, row;
UPDATE cards SET attachments = films.attachments FROM films WHERE place = 'card' AND row = id;
UPDATE comments SET attachments = films.attachments FROM films WHERE place = 'comment' AND row = id;
UPDATE messages SET attachments = films.attachments FROM films WHERE place = 'message' AND row = id;
DROP VIEW films;
