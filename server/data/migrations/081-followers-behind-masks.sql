-- Followed under the mask alone: such a follower stands in no list.
ALTER TABLE leader_follows ADD COLUMN masked INTEGER NOT NULL DEFAULT 0;
