import { createHash, randomBytes } from 'node:crypto';

const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** Letters and digits that nobody can guess: channel names, ids of masks, invite codes. */
export function randomName(length = 20, from = letters): string {
  let name = '';
  while (name.length < length) {
    // Bytes above the last whole multiple would make some letters likelier than others.
    for (const byte of randomBytes(length)) {
      if (byte < 256 - (256 % from.length) && name.length < length) name += from[byte % from.length];
    }
  }
  return name;
}

/** What the database keeps of a secret. */
export function hash(secret: string): string {
  return createHash('sha256').update(secret).digest('base64url');
}
