import type { Page, WebSocketRoute } from 'playwright-core';
import { expect } from 'vitest';

/**
 * Opens the app anew on a phone whose live connection can be cut, once it has joined a channel if one is named. `cut` answers how to
 * mend it.
 */
export async function liveLine(phone: Page): Promise<{ cut(channel?: string): Promise<() => void> }> {
  let standing: WebSocketRoute | undefined;
  const joined = new Set<string>();
  let gap = Promise.resolve();
  await phone.routeWebSocket(/\/app\//, async socket => {
    await gap;
    // The server speaks first. Cut before that, the phone would take it for a line that can't be had, and wait with the next.
    socket.connectToServer().onMessage(message => {
      standing = socket;
      const { event, channel } = JSON.parse(String(message));
      if (event === 'pusher_internal:subscription_succeeded') joined.add(channel);
      socket.send(message);
    });
  });
  // The page before may have opened its own line only just now.
  phone.once('domcontentloaded', () => {
    standing = undefined;
    joined.clear();
  });
  await phone.reload();
  return {
    async cut(channel) {
      await expect.poll(() => standing && (!channel || joined.has(channel))).toBeTruthy();
      const cut = standing!;
      standing = undefined;
      let mend = () => {};
      gap = new Promise(resolve => (mend = resolve));
      await cut.close();
      return () => mend();
    },
  };
}
