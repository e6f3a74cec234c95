import type { Database } from '../data/database.ts';
import { rowId } from './visibility.ts';

const hour = 3_600_000;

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
