import { workerData } from 'node:worker_threads';
import { WebSocket } from 'ws';

// One socket that joins ever new channels and reads nothing, on a thread of its own: it must not slow down who measures.
const socket = new WebSocket(workerData);
socket.on('error', () => undefined);
socket.on('open', () => {
  socket.pause();
  shout(0);
});

function shout(first: number): void {
  if (socket.readyState !== WebSocket.OPEN) return;
  for (let n = first; n < first + 500; n++) {
    const channel = `${n}`.padEnd(n % 10 ? 20 : 9800, 'x');
    socket.send(JSON.stringify({ event: 'pusher:subscribe', data: { channel } }));
  }
  setTimeout(shout, socket.bufferedAmount > 5_000_000 ? 20 : 0, first + 500);
}
