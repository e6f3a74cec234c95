-- A code that was asked for is no guess. Both are counted, each for itself.
ALTER TABLE sign_in_tries ADD COLUMN code_sent INTEGER NOT NULL DEFAULT 0;
