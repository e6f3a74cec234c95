import { wait } from '../device/waiting';

/** So long a request takes that gets no answer, the second time included. */
const MOST_MS = 20_000;

/** What the member has sent and the server hasn't answered yet. Whoever signs in next begins with another set. */
let sent = new Set<Promise<unknown>>();

/** For whatever is sent until it has arrived. `send` is told when the member has left: it must not go out in the next one's name. */
export function onItsWay<T>(send: (hasLeft: () => boolean) => Promise<T>): Promise<T> {
  const own = sent;
  const sending = send(() => own !== sent);
  const end = () => own.delete(sending);
  own.add(sending);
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

export function forgetSent(): void {
  sent = new Set();
}
