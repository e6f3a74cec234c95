import { parentPort, workerData } from 'node:worker_threads';
import { WebSocket } from 'ws';

/** What this thread is given: one phone for each token, all of them showing the same card. */
export interface OpenPhones {
  url: string;
  tokens: string[];
  card: { id: string; channel: string };
}

// Phones as the app makes them, on a thread of their own: they must not slow down who measures. Each reads the card when it hears
// of a change, once at a time, and tells how many comments it shows.
const { url, tokens, card } = workerData as OpenPhones;

async function open(token: string, phone: number): Promise<void> {
  let heard = 0;
  const read = async () => {
    if (heard++) return;
    while (heard) {
      const events = heard;
      const answer = await fetch(`${url}/feed/story/${card.id}`, { headers: { token } }).then(
        response => response.json(),
        () => undefined,
      );
      const { data } = (answer ?? {}) as { data?: { feed: { comments: unknown[] } } };
      if (data) parentPort!.postMessage({ phone, comments: data.feed.comments.length });
      heard -= events;
    }
  };
  const socket = new WebSocket(`${url.replace('http', 'ws')}/app/merrow`);
  await new Promise((resolve, reject) => socket.on('open', resolve).on('error', reject));
  const joined = new Promise<void>(resolve => {
    socket.on('message', frame => {
      const { event } = JSON.parse(String(frame));
      if (event === 'pusher_internal:subscription_succeeded') resolve();
      if (event === 'story_update') void read();
    });
  });
  socket.send(JSON.stringify({ event: 'pusher:subscribe', data: { channel: card.channel } }));
  await joined;
}

for (const [phone, token] of tokens.entries()) await open(token, phone);
parentPort!.postMessage('open');
