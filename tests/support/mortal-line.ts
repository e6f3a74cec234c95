import { once } from 'node:events';
import { connect, createServer, type AddressInfo } from 'node:net';

/**
 * A way to the server that dies like one after a change of networks: whatever connection stands then stays open, and nothing
 * comes through any more. What is asked for with "?slow" never comes further than its beginning.
 */
export async function mortalLine(server: string) {
  let lives = 0;
  let isDead = false;
  const swallowing = new Set<object>();
  const way = createServer(phone => {
    const life = isDead ? undefined : lives;
    const isAlive = () => !isDead && life === lives;
    const { hostname, port } = new URL(server);
    const end = connect(Number(port), hostname);
    let isSlow = false;
    phone.on('data', bytes => {
      isSlow = /^GET \S+\?slow/.test(String(bytes));
      if (isAlive()) end.write(bytes);
      else swallowing.add(phone);
    });
    end.on('data', bytes => isAlive() && phone.write(isSlow ? bytes.subarray(0, 4000) : bytes));
    phone.on('close', () => end.destroy() && swallowing.delete(phone));
    end.on('close', () => isAlive() && phone.destroy());
    for (const side of [phone, end]) side.on('error', () => undefined);
  });
  way.listen(0, '127.0.0.1');
  await once(way, 'listening');
  return {
    url: `http://127.0.0.1:${(way.address() as AddressInfo).port}`,
    /** How many connections hold a request that nobody will answer. */
    swallowing: () => swallowing.size,
    die: () => void (isDead = true),
    /** For new connections. */
    revive() {
      isDead = false;
      lives++;
    },
    close: () => void way.close(),
  };
}
