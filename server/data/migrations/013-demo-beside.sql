-- The demo community keeps a list of its own of what nobody has touched: the channels on which nothing has happened yet.
CREATE TABLE demo_untouched (channel TEXT PRIMARY KEY) STRICT, WITHOUT ROWID;
INSERT INTO demo_untouched
  SELECT channel FROM cards WHERE demo = 1 UNION ALL SELECT channel FROM zones WHERE demo = 1
  UNION ALL SELECT channel FROM chats WHERE demo = 1;
ALTER TABLE cards DROP COLUMN demo;
ALTER TABLE zones DROP COLUMN demo;
ALTER TABLE chats DROP COLUMN demo;
