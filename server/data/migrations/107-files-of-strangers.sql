-- Whether a member has asked for the place of a file. Others have less room.
ALTER TABLE uploads ADD COLUMN by_member INTEGER NOT NULL DEFAULT 0;
