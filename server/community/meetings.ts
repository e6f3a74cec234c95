import type { LinkPreview } from '../../src/records/media.ts';
import type { Database } from '../data/database.ts';
import { ownHost } from './mentions.ts';
import { hour } from './times.ts';
import { rowId } from './visibility.ts';

export interface Meeting {
  id: number;
  zone_id: number;
  host_id: number;
  code: string;
  topic: string;
  started_at: number;
}

/** A meeting that still runs. */
export function runningMeeting(db: Database, id: string | undefined): Meeting | undefined {
  return db.one<Meeting>('SELECT * FROM meetings WHERE id = ? AND started_at > ?', [rowId(id), Date.now() - hour]);
}

/** The same for who holds its link. Its number alone can be guessed, and its topic is the zone's own. */
export function meetingWithCode(db: Database, id: string | undefined, code: string | undefined): Meeting | undefined {
  const meeting = runningMeeting(db, id);
  return meeting?.code === code ? meeting : undefined;
}

const link = new RegExp(`${ownHost}(/meet/(\\d+)\\?pwd=(\\w+))`);

/** The preview of a meeting's link in a stored text. The app opens the meeting by it. */
export function meetingPreview(db: Database, stored: string): string | null {
  const [, url, id, code] = link.exec(stored) ?? [];
  const meeting = meetingWithCode(db, id, code);
  if (!meeting) return null;
  const preview: LinkPreview = { title: meeting.topic, description: '', image: null, source: '/', url };
  return JSON.stringify(preview);
}
