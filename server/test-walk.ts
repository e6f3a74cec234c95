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
