-- The feed is read from the newest card on, whoever asks.
DROP INDEX cards_untagged;
DROP INDEX cards_discoveries;
DROP INDEX cards_addressed;
