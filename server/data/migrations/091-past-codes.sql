-- Codes that are over are swept out with each new one, or every address that strangers have ever typed would stay.
CREATE INDEX sign_in_codes_time ON sign_in_codes (expires_at);
