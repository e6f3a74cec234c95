-- What is over is swept out with each new try and upload: without looking at all that there are, or strangers who send
-- many would keep everybody waiting.
CREATE INDEX sign_in_tries_time ON sign_in_tries (tried_at);
CREATE INDEX uploads_unfinished ON uploads (expires_at) WHERE expires_at IS NOT NULL;
