import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Community } from '../community.ts';
import { refuse } from '../http/refusal.ts';
import { refuseWithoutRoom, wrongFormat } from './limits.ts';
import { readPictureHead } from './picture-head.ts';
import { randomName } from '../community/secrets.ts';

/** Uploaded files are reached under this path, each by a name that nobody can guess. */
export const uploadsPath = '/uploads/';

/** Keeps the pictures that came with a request, all or none; returns their paths. */
export function storePictures(community: Community, byMember: boolean, pictures: Buffer[]): string[] {
  const { db, uploadsFolder } = community;
  refuseWithoutRoom(community, byMember);
  const types = pictures.map(pictureType);
  return pictures.map((bytes, n) => {
    const name = `${randomName()}.${types[n]}`;
    writeFileSync(join(uploadsFolder, name), bytes);
    db.insert('uploads', { name, content_type: `image/${types[n]}`, created_at: Date.now() });
    return uploadsPath + name;
  });
}

/** Phones unpack the whole picture, however small its file is: one of this size takes 100 MB of their memory. */
const mostPixels = 25_000_000;

/** The type of a picture that every phone can show. Others are refused. */
export function pictureType(bytes: Buffer): string {
  const { type, width, height } = readPictureHead(bytes) ?? refuse(wrongFormat);
  if (width * height <= mostPixels) return type;
  return refuse({
    english: 'Sorry, this picture is too large. It may have 25 million pixels at most',
    hindi: 'माफ़ कीजिए, यह फ़ोटो बहुत बड़ी है। इसमें ज़्यादा से ज़्यादा 2.5 करोड़ पिक्सेल हो सकते हैं',
  });
}
