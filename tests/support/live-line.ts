import type { Page, WebSocketRoute } from 'playwright-core';
import { expect } from 'vitest';

/** Opens the app anew on a phone whose live connection can be cut. `cut` answers how to mend it. */
export async function liveLine(phone: Page): Promise<{ cut(): Promise<() => void> }> {
  const sockets: WebSocketRoute[] = [];
  let gap = Promise.resolve();
  await phone.routeWebSocket(/\/app\//, async socket => {
    sockets.push(socket);
    await gap;
    socket.connectToServer();
  });
  await phone.reload();
  return {
    async cut() {
      await expect.poll(() => sockets.length).toBeGreaterThan(0);
      let mend = () => {};
      gap = new Promise(resolve => (mend = resolve));
      await sockets.at(-1)!.close();
      return () => mend();
    },
  };
}
