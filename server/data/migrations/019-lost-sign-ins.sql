-- A code works once, and once more for the request that has used it: its answer may have got lost.
ALTER TABLE sign_in_codes ADD COLUMN used_by TEXT;
