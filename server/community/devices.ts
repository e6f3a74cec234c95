import type { Database } from '../data/database.ts';

interface Device {
  device_id: string;
  member_id: number;
  session_id: number;
  platform?: string;
  details?: string;
}

/** A phone gets the push messages of whoever used it last. */
export function registerDevice(db: Database, device: Device): void {
  db.run('DELETE FROM devices WHERE device_id = ?', [device.device_id]);
  db.insert('devices', { ...device });
}
