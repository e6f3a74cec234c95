import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { type AddressInfo, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const PATIENCE = 10_000;
const ENTER = '\uE007';

/**
 * Runs in the page: the first control of this name that can be seen, in the card with this text if one is named.
 * Names are patterns.
 */
const FIND = `
  const [name, card] = arguments;
  const area = card ? [...document.querySelectorAll('article')].find(one => one.textContent.includes(card)) : document;
  const nameOf = control =>
    (control.ariaLabel ?? control.labels?.[0]?.innerText ?? (control.placeholder || control.innerText)).trim();
  return [...(area?.querySelectorAll('button, input, textarea, [role=tab]') ?? [])].find(
    control => control.checkVisibility() && control.getBoundingClientRect().width && new RegExp(name).test(nameOf(control)),
  );`;

/**
 * The engine of iPhones in a window of its own, a little wider than a phone. It is a slow guest: for what only this
 * engine does differently. Everything else belongs to the tests in Chromium.
 */
export async function startIphone() {
  const folder = await mkdtemp(join(tmpdir(), 'iphone-'));
  const programs: ChildProcess[] = [];
  const start = (program: string, words: string[], env = {}) => {
    const started = spawn(program, words, {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
      env: { ...process.env, ...env },
    });
    programs.push(started);
    return started;
  };
  const close = async () => {
    for (const program of programs.reverse()) {
      program.kill();
      if (program.exitCode === null) await once(program, 'exit');
    }
    // The browser goes a moment after its driver.
    await rm(folder, { recursive: true, force: true, maxRetries: 10 });
  };

  try {
    // The screen takes a free number and tells it.
    const screen = start('Xvfb', ['-displayfd', '3', '-nolisten', 'tcp', '-screen', '0', '800x1000x24']);
    const [number] = (await once(screen.stdio[3]!, 'data')) as [Buffer];
    const port = await freePort();
    start('WebKitWebDriver', [`--port=${port}`], {
      DISPLAY: `:${String(number).trim()}`,
      GDK_BACKEND: 'x11',
      HOME: folder,
      XDG_CACHE_HOME: join(folder, 'cache'),
      XDG_CONFIG_HOME: join(folder, 'config'),
      XDG_DATA_HOME: join(folder, 'data'),
    });
    return { ...(await openWindow(`http://127.0.0.1:${port}`)), close };
  } catch (error) {
    await close();
    throw error;
  }
}

async function openWindow(driver: string) {
  const ask = async (method: string, path: string, body?: object) => {
    const answer = await fetch(driver + path, { method, body: body && JSON.stringify(body) });
    const { value } = await answer.json();
    if (!answer.ok) throw new Error(`${value.error}: ${value.message}`);
    return value;
  };
  /** What moves, or lies under something, can't be touched yet: everything is tried until it works. */
  const until = async <T>(what: string, attempt: () => Promise<T>): Promise<NonNullable<T>> => {
    let reason: unknown;
    for (const end = Date.now() + PATIENCE; Date.now() < end; await new Promise(next => setTimeout(next, 50))) {
      try {
        const result = await attempt();
        if (result) return result;
      } catch (error) {
        reason = error;
      }
    }
    throw new Error(`Not there after ${PATIENCE / 1000} seconds: ${what}`, { cause: reason });
  };

  await until('the driver', () => ask('GET', '/status'));
  const { sessionId } = await ask('POST', '/session', { capabilities: {} });
  const session = `/session/${sessionId}`;
  await ask('POST', `${session}/window/rect`, { width: 390, height: 844 });
  const run = <T>(script: string, ...args: unknown[]): Promise<T> =>
    ask('POST', `${session}/execute/sync`, { script, args });
  const touch = async (action: string, body: object, name: string, card = '') => {
    // A new phone asks for its language, sooner or later, over everything else.
    await run(
      `[...document.querySelectorAll('page-popup-language button')].find(b => b.innerText === 'CANCEL')?.click()`,
    );
    const [id] = Object.values(await run<object>(FIND, name, card));
    await ask('POST', `${session}/element/${id}/${action}`, body);
    return true;
  };
  const tap = (name: string, card?: string) => until(name, () => touch('click', {}, name, card));
  const type = (name: string, text: string, card?: string) => until(name, () => touch('value', { text }, name, card));

  return {
    tap,
    type,
    /** Opens the app of a community, and signs a demo member in. */
    async signIn(url: string, member: string): Promise<void> {
      await ask('POST', `${session}/url`, { url: `${url}/?ionic:animated=false` });
      await type('Email Id', `${member}${ENTER}`);
      await type('Invite code', 'merrow');
      await tap('^Next');
    },
    /** Runs JavaScript in the page, with a "return" for what it answers. */
    run,
    until,
    /** Waits until the page has drawn so often: what moves by itself has then moved, however busy the machine is. */
    frames: (count: number) =>
      ask('POST', `${session}/execute/async`, {
        script: `const [count, done] = arguments;
          const draw = left => (left ? requestAnimationFrame(() => draw(left - 1)) : done());
          draw(count);`,
        args: [count],
      }),
  };
}

async function freePort(): Promise<number> {
  const probe = createServer().listen(0, '127.0.0.1');
  await once(probe, 'listening');
  const { port } = probe.address() as AddressInfo;
  probe.close();
  return port;
}
