import type { Call } from '../http/route.ts';
import { People } from './people.ts';
import { storeOnce } from './sending.ts';

type Asking = Pick<Call, 'db' | 'viewer' | 'outbox'>;

/**
 * Keeps what a member asks of those who run the community, and tells them `about` it, as of "Asha asks for more". What is asked for a zone
 * takes the place of what was asked for it before.
 */
export function keepRequest(
  call: Asking,
  kind: 'approval' | 'large group' | 'feedback',
  {
    request_id,
    zone_id = null,
    ...content
  }: { request_id?: string; zone_id?: number | null; [field: string]: unknown },
  about: string,
): void {
  storeOnce(call, 'request', { request_id }, () => {
    tellOperator(call, about);
    call.db.run('DELETE FROM requests WHERE zone_id = ? AND kind = ?', [zone_id, kind]);
    const row = { kind, zone_id, content: JSON.stringify(content), created_at: Date.now() };
    return call.db.insert('requests', { ...row, member_id: call.viewer.memberId });
  });
}

/** Names the sender, and where an answer goes. A mask stays one here too. */
export function tellOperator({ db, viewer, outbox }: Asking, about: string): void {
  const name = new People(db, viewer).nameOf(viewer.identityId, 'english');
  const address = db.value('SELECT coalesce(email, phone) FROM members WHERE id = ?', [viewer.memberId]);
  outbox.mail('the operator', `${name}${!viewer.masked && address ? ` (${address})` : ''} ${about}`);
}
