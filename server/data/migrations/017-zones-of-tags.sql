-- Which zones use a tag decides who finds it in a list.
CREATE INDEX zone_hashtags_tag ON zone_hashtags (hashtag_id);
