-- A document is saved under the name that its first attachment showed.
ALTER TABLE uploads ADD COLUMN shown_name TEXT;
