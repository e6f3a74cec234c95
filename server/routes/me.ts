/*
 * Serves the signed-in member's own profile, notification mark, devices and pending actions. The
 * last work in two steps: one request hands out the oldest action and marks it, the other deletes
 * what is marked.
 */
import type { PendingAction } from '../../src/records/notifications.ts';
import { registerDevice } from '../community/devices.ts';
import { ownProfile } from '../community/profile.ts';
import { text } from '../http/fields.ts';
import { get, post, WholeAnswer } from '../http/route.ts';

export const meRoutes = [
  get('/me/profile', {}, ({ db, viewer }) => ownProfile(db, viewer)),

  get('/me/notification/new/clear', {}, ({ db, viewer }) => {
    db.run('UPDATE notifications SET is_new = 0 WHERE member_id = ? AND is_new = 1', [viewer.memberId]);
    // Brings its own status, with the count beside it rather than inside `data`.
    return new WholeAnswer({ status: 1, new_notification_count: 0 });
  }),

  post('/me/device/register', { body: { device_id: text } }, ({ db, viewer, body: { device_id } }) => {
    if (device_id) registerDevice(db, { device_id, member_id: viewer.memberId, session_id: viewer.sessionId });
  }),

  // A zone that the member has left meanwhile, or was taken out of, would never open.
  get('/user/pending_actions/next', {}, ({ db, viewer }): PendingAction => {
    const next = db.one<{ id: number; zone_id: number }>(
      `
      SELECT pending_actions.id, zone_id FROM pending_actions JOIN zone_members USING (zone_id, member_id)
        JOIN zones ON zones.id = zone_id AND deleted_at IS NULL
      WHERE member_id = ? ORDER BY pending_actions.id LIMIT 1`,
      [viewer.memberId],
    );
    if (!next) return { action: '', data: null };
    // The query above ignores this mark, so until it is cleared the same action is handed out
    // again.
    db.run('UPDATE pending_actions SET handed_out = 1 WHERE id = ?', [next.id]);
    return { action: 'LOAD_ZONE', data: { id: String(next.zone_id) } };
  }),

  get('/user/pending_actions/first/clear', {}, ({ db, viewer }) => {
    // Actions not yet handed out stay, so one that arrives between the two requests isn't lost.
    db.run('DELETE FROM pending_actions WHERE member_id = ? AND handed_out = 1', [viewer.memberId]);
  }),
];
