-- Followed under the mask alone: such a tag doesn't stand on the member's profile.
ALTER TABLE hashtag_follows ADD COLUMN masked INTEGER NOT NULL DEFAULT 0;
