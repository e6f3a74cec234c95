/*
 * Keeps one row for each device, under the member who registered it last, and limits how many a
 * member has.
 */
import type { Database } from '../data/database.ts';

interface Device {
  device_id: string;
  member_id: number;
  session_id: number;
}

const mostOfMember = 20;

/** A phone gets the push messages of whoever used it last. */
export function registerDevice(db: Database, device: Device): void {
  db.run('DELETE FROM devices WHERE device_id = ?', [device.device_id]);
  db.insert('devices', { ...device, used_at: Date.now() });
  // The new row counts too: of 21 the one used longest ago goes.
  db.run(
    `DELETE FROM devices WHERE device_id IN (
      SELECT device_id FROM devices WHERE member_id = ? ORDER BY used_at DESC LIMIT -1 OFFSET ${mostOfMember})`,
    [device.member_id],
  );
}
