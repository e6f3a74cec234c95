import { line, withDefault } from '../http/fields.ts';
import type { Call } from '../http/route.ts';

/** Comes with every text, new zone and invitation. A phone that got no answer sends the same one again. */
export const sentShape = { request_id: withDefault(line, '') };

/** Stores what a request brings, unless the same one has brought it already. Returns the id of what is stored. */
export function storeOnce(
  { db, viewer }: Pick<Call, 'db' | 'viewer'>,
  kind: 'card' | 'comment' | 'answer' | 'rating' | 'message' | 'zone' | 'invitation' | 'request',
  { request_id }: { request_id?: string },
  store: () => number,
): number {
  if (!request_id) return store();
  const request = { member_id: viewer.memberId, kind, request_id };
  const known = db.value<number>(
    'SELECT stored_id FROM sent_texts WHERE member_id = :member_id AND kind = :kind AND request_id = :request_id',
    request,
  );
  if (known !== undefined) return known;
  const stored_id = store();
  db.insert('sent_texts', { ...request, stored_id });
  return stored_id;
}
