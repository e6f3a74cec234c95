/*
 * Runs personal chats and zone chats along the same path: the chat or zone is found for the
 * viewer, messages are read, stored or deleted in it, and the outbox learns who has to be told. A
 * message belongs to a chat_id or to a zone_id, and the shared message functions are given one of
 * the two. The kinds differ in their audience: a personal chat has one other identity, which may
 * be a mask and is reached through tellIdentity, while a zone has all its other members.
 */
import { chatList, chatWith, findChat, otherIn, refuseInactive } from '../community/chats.ts';
import { addMessage, deleteMessages, messageRecords, messageShape, messagesIn } from '../community/messages.ts';
import { ring } from '../community/notifications.ts';
import { People } from '../community/people.ts';
import { storeOnce } from '../community/sending.ts';
import { readChat, readZoneChat } from '../community/unread.ts';
import { identityOf } from '../community/viewer.ts';
import type { Viewer } from '../community/viewer.ts';
import { isOwn } from '../community/visibility.ts';
import { findOwnZone } from '../community/zone-rights.ts';
import type { ZoneStanding } from '../community/zone-rights.ts';
import type { Database } from '../data/database.ts';
import { line, list, page, shortPageSize } from '../http/fields.ts';
import { notAllowed, notFound, refuse, wordsIn } from '../http/refusal.ts';
import { get, post } from '../http/route.ts';
import type { Outbox } from '../realtime/outbox.ts';

const slice = { page, page_size: shortPageSize(20) };
const chosen = { chat_messages: list(line) };
const deleted = { english: 'Deleted for everybody', hindi: 'सबके लिए मिटा दिया गया' };

/** Chats between two identities, the chats of zones, and the list of both. */
export const chatRoutes = [
  post('/get/chat/user', { body: { to_user: line } }, ({ db, viewer, body }) => {
    const other = identityOf(db, viewer, body.to_user) ?? notFound('member');
    // Either identity of the viewer counts as own, so nobody can chat with their own mask.
    if (isOwn(viewer, other))
      refuse({ english: 'Sorry, you cannot chat with yourself', hindi: 'माफ़ कीजिए, आप खुद से चैट नहीं कर सकते' });
    return chatWith(db, viewer, other);
  }),

  get('/chat/new/list', {}, ({ db, viewer }) => chatList(db, viewer)),

  post('/chat/:id/messages', { body: slice, reads: true }, ({ db, viewer, outbox, params, body }) => {
    const chat = findChat(db, viewer, params.id);
    // Only page 1 marks the chat as read; scrolling back to older pages does not. The viewer's own
    // clients are told only if readChat reports a change.
    if (body.page === 1 && readChat(db, viewer, chat.id)) outbox.members([viewer.memberId]);
    return messagesIn(db, viewer, { chat_id: chat.id }, body.page, body.page_size);
  }),

  post('/chat/:id/send/message', { body: messageShape }, ({ db, viewer, outbox, params, body }) => {
    const chat = findChat(db, viewer, params.id);
    const other = otherIn(chat, viewer);
    refuseInactive(db, other);
    // Asks whether the other one has blocked the viewer, not the reverse, and compares identities.
    // Somebody who set a block can therefore still write, and so can the blocked member's other
    // identity.
    if (db.value('SELECT 1 FROM blocks WHERE identity_id = ? AND blocked_id = ?', [other, viewer.identityId])) {
      notAllowed({
        english: 'Sorry, you cannot send messages to this member',
        hindi: 'माफ़ कीजिए, आप इस सदस्य को मैसेज नहीं भेज सकते',
      });
    }
    // Storing and announcing share one callback, so if it is not run again for a repeated message,
    // nobody is told twice. The answer is built from the id in either case.
    const sent = storeOnce({ db, viewer }, 'message', body, () => {
      const id = addMessage(db, viewer, { chat_id: chat.id }, body);
      outbox.chat(chat.id);
      // The public id of the identity that writes, so a mask is announced under its own id.
      const user_id = new People(db, viewer).get(viewer.identityId).public_id;
      // The inner outbox hides the outer one on purpose: for a mask it is the later one, and both
      // calls inside have to use it.
      tellIdentity(outbox, other, `message ${chat.id}`, (outbox, member) => {
        outbox.members([member]);
        ring({ db, viewer, outbox }, [member], { show_page: 'chat', data_story_id: String(chat.id), user_id });
      });
      return id;
    });
    return messageRecords(db, viewer, [sent])[0];
  }),

  post('/chat/:id/messages/delete', { body: chosen }, ({ db, viewer, outbox, params, body }) => {
    const chat = findChat(db, viewer, params.id);
    // A refusal in here ends the request, so nothing is announced for messages that were not
    // deleted.
    deleteMessages(db, viewer, { chat_id: chat.id }, body.chat_messages);
    outbox.chat(chat.id);
    // It may have been unread.
    tellIdentity(outbox, otherIn(chat, viewer), `deletion ${chat.id}`, (outbox, member) => outbox.members([member]));
    return { message: wordsIn(deleted, viewer.language) };
  }),

  // In spite of its name it marks the chat as read.
  post('/chat/:id/unread/set', {}, ({ db, viewer, params }) => {
    readChat(db, viewer, findChat(db, viewer, params.id).id);
  }),

  post('/zone/:id/messages', { body: slice, reads: true }, ({ db, viewer, outbox, params, body }) => {
    const zone = findOwnZone(db, viewer, params.id);
    if (body.page === 1 && readZoneChat(db, viewer, zone.id)) outbox.members([viewer.memberId]);
    return messagesIn(db, viewer, { zone_id: zone.id }, body.page, body.page_size);
  }),

  post('/zone/:id/send/message', { body: messageShape }, ({ db, viewer, outbox, params, body }) => {
    const zone = findOwnZone(db, viewer, params.id);
    const sent = storeOnce({ db, viewer }, 'message', body, () => {
      const id = addMessage(db, viewer, { zone_id: zone.id }, body);
      outbox.zone(zone.id);
      const others = othersIn(db, viewer, zone);
      // Muted members are left out of the ringing only. They stay in the call below, since their
      // unread count changes as well.
      const ringing = others.filter(({ muted }) => !muted);
      outbox.members(others.map(({ member_id }) => member_id));
      ring(
        { db, viewer, outbox },
        ringing.map(({ member_id }) => member_id),
        { show_page: 'zone_chat', data_story_id: String(zone.id) },
        zone.name,
      );
      return id;
    });
    return messageRecords(db, viewer, [sent])[0];
  }),

  post('/zone/:id/chat/delete', { body: chosen }, ({ db, viewer, outbox, params, body }) => {
    const zone = findOwnZone(db, viewer, params.id);
    deleteMessages(db, viewer, { zone_id: zone.id }, body.chat_messages);
    outbox.zone(zone.id);
    // Muted members are included, as a deleted message may have been among their unread ones.
    outbox.members(othersIn(db, viewer, zone).map(({ member_id }) => member_id));
    return { message: wordsIn(deleted, viewer.language) };
  }),
];

/** Tells the member behind an identity: of a mask afterwards, so that no answer's time says who is behind it. */
function tellIdentity(
  outbox: Outbox,
  identity: number,
  name: string,
  tell: (outbox: Outbox, member: number) => void,
): void {
  // Members have positive ids and masks the negative of them. Identity 12 is told at once as
  // member 12; identity -12 is queued under a name such as "message 7 -12" and told later, again
  // as member 12.
  if (identity > 0) tell(outbox, identity);
  else outbox.afterwards(`${name} ${identity}`, later => tell(later, -identity));
}

function othersIn(db: Database, viewer: Viewer, zone: ZoneStanding): { member_id: number; muted: 0 | 1 }[] {
  // Leaves out the viewer by member id, so nobody is notified of what their own mask wrote.
  return db.all('SELECT member_id, muted FROM zone_members WHERE zone_id = ? AND member_id <> ?', [
    zone.id,
    viewer.memberId,
  ]);
}
