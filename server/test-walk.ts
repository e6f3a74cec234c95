import { WebSocket } from 'ws';
import { routes } from './routes/index.ts';
import type { Client } from './test-server.ts';

/** What to send in fields whose path and name match: `/ zone_id$/`, `/influencers hashtag$/`. The first match counts. */
export type Fields = [pathAndField: RegExp, value: unknown][];

/**
 * Sends every request of the server as one member, for each of the ids that stand in paths, and returns all that came
 * back. Requests that destroy something come last.
 */
export async function askEverything(member: Client, ids: string[], fields: Fields): Promise<string[]> {
  const destroys = /delete|remove|report|leave/;
  const order = routes
    .filter(({ path }) => !/logout|toggle$/.test(path))
    .sort((a, b) => Number(destroys.test(a.path)) - Number(destroys.test(b.path)));
  const answers: string[] = [];
  for (const { method, path, body, query } of order) {
    const valueOf = (field: string) => fields.find(([name]) => name.test(`${path} ${field}`))?.[1];
    const asked = Object.keys(query).flatMap(key => (valueOf(key) ? [[key, String(valueOf(key))]] : []));
    const sent = Object.fromEntries(Object.keys(body).map(key => [key, valueOf(key)]));
    for (const id of path.includes(':') ? ids : ['']) {
      const place = path.replace(':id/:leader', `${valueOf('zone_id')}/:leader`).replace(/:\w+/, id);
      const address = `${place}?${new URLSearchParams(asked)}`;
      const answer = method === 'GET' ? await member.get(address) : await member.post(address, sent);
      answers.push(`${method} ${address} ${JSON.stringify(answer)}`);
    }
  }
  return answers;
}

/** Collects what comes on every channel that a member gets to know. */
export async function listen(url: string, member: Client, cards: string[], zone = '') {
  await member.post('/me/device/register', { device_id: member.token });
  const records = await Promise.all(
    ['/me/profile', '/chat/new/list', ...(zone ? [`/zone/${zone}`] : []), ...cards.map(id => `/feed/story/${id}`)].map(
      member.get,
    ),
  );
  const channels = JSON.stringify(records).matchAll(/channel":"(\w{20})"/g);
  const socket = new WebSocket(`${url.replace('http', 'ws')}/app/merrow`);
  const frames: string[] = [];
  const until = (event: string) =>
    new Promise<void>(done => socket.on('message', frame => String(frame).includes(event) && done()));
  const answered = () => {
    socket.send(JSON.stringify({ event: 'pusher:ping' }));
    return until('pong');
  };
  await until('established');
  for (const [, channel] of channels) socket.send(JSON.stringify({ event: 'pusher:subscribe', data: { channel } }));
  await answered();
  socket.on('message', frame => frames.push(String(frame)));
  return {
    async end(): Promise<string[]> {
      await answered();
      socket.close();
      return frames;
    },
  };
}

/** Random names become numbers in the order of their appearance; times, and the colours that follow from names, go. */
export function withoutChance(url: string, answers: string[]): string[] {
  const names = new Map<string, number>();
  return answers.map(answer =>
    answer
      .replaceAll(url, '')
      .replace(/\d{4}-\d\d-\d\d[T ][\d:.]+|"(color|token|master_invite_code)":"[^"]*"/g, '')
      .replace(/[A-Za-z0-9]{20,}/g, name => {
        names.set(name, names.get(name) ?? names.size);
        return `<${names.get(name)}>`;
      }),
  );
}
