-- From now on each new notification makes room by those that were read half a year ago. The first one would have to wait for years
-- of them to go.
DELETE FROM notifications WHERE unread = 0 AND created_at < (unixepoch() - 183 * 86400) * 1000;
