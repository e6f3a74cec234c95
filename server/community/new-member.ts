import type { Database } from '../data/database.ts';
import { randomName } from './secrets.ts';

/** Makes a member with the member's own identity; `row` fills any column of the members table. */
export function addMember(
  db: Database,
  row: { email?: string | null; created_at: number; [column: string]: string | number | null | undefined },
): number {
  const id = db.insert('members', { ...row, channel: randomName() });
  db.insert('identities', { id, member_id: id, public_id: String(id), invite_code: randomName(8) });
  return id;
}

/** Gives the member a mask. Its public id tells nobody whose it is. */
export function addMask(db: Database, memberId: number): void {
  db.insert('identities', {
    id: -memberId,
    member_id: memberId,
    public_id: `_${randomName()}`,
    invite_code: randomName(8),
  });
  renewMask(db, memberId);
}

/** From now on the mask tells of its member what is true today. Later changes are the member's alone. */
export function renewMask(db: Database, memberId: number): void {
  db.run(
    `UPDATE identities SET mask_gender = gender, mask_country = country, mask_role = membership_role
      FROM members WHERE members.id = member_id AND identities.id = ?`,
    [-memberId],
  );
}
