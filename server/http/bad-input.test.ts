import { afterAll, beforeAll, expect, test } from 'vitest';
import { routes } from '../routes/index.ts';
import { b64, openTestServer } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let token: string;
beforeAll(async () => {
  server = await openTestServer();
  token = (await server.signIn('asha')).token;
});
afterAll(() => server.close());

// These end the session that the others need.
const paths = routes.filter(route => !/logout|toggle$/.test(route.path));
const values = {
  nothing: undefined,
  'an empty text': '',
  null: null,
  'a negative number': -1,
  'a fraction': 0.5,
  'a huge number': 1e308,
  'a list of lists': [[]],
  'a list of empty records': [{}],
  'a record': { id: 1, min: 'x', city: 5 },
  'a text that is no Base64': '%%%',
  'a long text': b64('ü'.repeat(3000)),
  'quotes and wildcards': `'";--%_\u0000`,
  'a text with half a letter': b64('x') + '\ud800',
};

test.each(Object.entries(values))('%s in every field of every request is answered in words', async (_name, value) => {
  for (const { method, path, body, query } of paths) {
    for (const id of ['1', '999999999999999999999', 'x%00_']) {
      const asked = new URLSearchParams(Object.keys(query).map(key => [key, String(value)]));
      const response = await fetch(`${server.url}${path.replace(/:\w+/g, id)}?${asked}`, {
        method,
        headers: { token, 'content-type': 'application/json' },
        body:
          method === 'POST'
            ? JSON.stringify(Object.fromEntries(Object.keys(body).map(key => [key, value])))
            : undefined,
      });
      const text = await response.text();
      const answer = JSON.parse(text);
      expect(response.status, `${method} ${path}: ${text}`).toBeLessThan(500);
      if (!response.ok) expect(answer).toEqual({ status: 0, error: { message: expect.stringMatching(/\w{3}/) } });
    }
  }
});
