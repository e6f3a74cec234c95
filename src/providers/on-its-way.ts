import { Refusal } from '../device/refusal';
import { wait } from '../device/waiting';
import { SessionOver } from './api/failure';

/** So long a request takes that gets no answer, the second time included. */
const MOST_MS = 20_000;

/** What the member has sent and the server hasn't answered yet. Whoever signs in next begins with another set. */
let sent = new Set<Promise<unknown>>();
/** Another one as soon as texts go out as somebody else: the next member, or the mask of this one. */
let sender = {};

/** For whatever is sent until it has arrived. `check` throws once it would go out in the name of somebody else. */
export function onItsWay<T>(send: (check: () => void) => Promise<T>): Promise<T> {
  const own = { sent, sender };
  const sending = send(() => {
    if (own.sent !== sent) throw new SessionOver('');
    if (own.sender !== sender) throw new Refusal('other_identity');
  });
  const end = () => own.sent.delete(sending);
  own.sent.add(sending);
  sending.then(end, end);
  return sending;
}

/** Waits until all of it has arrived. False when some of it can't; the next question leaves that out. */
export async function hasArrived(): Promise<boolean> {
  const all = Promise.all(sent);
  sent.clear();
  return Promise.race([
    all.then(
      () => true,
      () => false,
    ),
    wait(MOST_MS).then(() => false),
  ]);
}

/** `isSameMember`: only the mask goes on or off, and signing out goes on waiting for what was sent before. */
export function changeSender(isSameMember: boolean): void {
  sender = {};
  if (!isSameMember) sent = new Set();
}
