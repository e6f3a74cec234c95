-- The sources of a feed are read newest first, like the cards of a tag.
DROP INDEX cards_untagged;
DROP INDEX cards_discoveries;
CREATE INDEX cards_untagged ON cards (published_at DESC, id DESC)
  WHERE tagged = 0 AND audience IS NULL AND private_zone_id IS NULL AND deleted_at IS NULL;
CREATE INDEX cards_discoveries ON cards (published_at DESC, id DESC) WHERE type = 'Story.Discover' AND deleted_at IS NULL;
