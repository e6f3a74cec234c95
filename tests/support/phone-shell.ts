import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';

interface Call {
  callbackId: string;
  pluginId: string;
  methodName: string;
  options: Record<string, string>;
}

type Plugin = (method: string, options: Record<string, string>) => unknown;

const packages = 'node_modules';
const shell = join(packages, '@capacitor/android/capacitor/src/main');

/**
 * Starts the app anew as a phone does: with the phone shell's own bridge on the window. The native half is played here;
 * `answers` are those of single plug-ins, every other method succeeds without a word.
 */
export async function putIntoShell(page: Page, answers: Record<string, Plugin> = {}) {
  const keychain = new Map<string, string>();
  const listeners = new Map<string, string>();
  const calls: string[] = [];
  const plugins: Record<string, Plugin> = {
    SecureStorage: (method, { prefixedKey = '', data = '' }) => {
      if (method === 'internalSetItem') keychain.set(prefixedKey, data);
      if (method === 'internalRemoveItem') return { success: keychain.delete(prefixedKey) };
      return { data: keychain.get(prefixedKey) ?? null };
    },
    ...answers,
  };

  await page.exposeFunction('askNativeHalf', ({ callbackId, pluginId, methodName, options }: Call) => {
    // A new page: whoever listened on the former one is gone.
    if (methodName === 'pageBegins') return void listeners.clear();
    calls.push(`${pluginId}.${methodName}`);
    if (methodName !== 'addListener') return { data: plugins[pluginId]?.(methodName, options) ?? {} };
    listeners.set(`${pluginId}.${options['eventName']}`, callbackId);
    return undefined;
  });
  await page.addInitScript({
    content: `
      window.androidBridge = {
        postMessage: async text => {
          const call = JSON.parse(text);
          const answer = await window.askNativeHalf(call);
          if (answer) window.Capacitor.fromNative({ ...call, ...answer, success: true });
        },
      };
      window.askNativeHalf({ methodName: 'pageBegins' });
      window.Capacitor = { Plugins: {}, PluginHeaders: ${JSON.stringify(pluginHeaders())} };
      ${readFileSync(join(shell, 'assets/native-bridge.js'), 'utf8')}`,
  });
  // On a phone nobody takes steps out of the browser's history again.
  await page.evaluate(() => history.replaceState(null, ''));
  await page.reload();

  return {
    /** What the app asked of the phone, as "Plugin.method". */
    calls,
    keychain,
    /** Something happens on the phone, for example a tap on a push message. It is kept until the app listens. */
    async tell(event: string, data: object): Promise<void> {
      await expect.poll(() => listeners.has(event), { message: `${event} is heard` }).toBe(true);
      const callbackId = listeners.get(event);
      await page.evaluate(
        result =>
          (window as unknown as { Capacitor: { fromNative(result: object): void } }).Capacitor.fromNative(result),
        { callbackId, data, success: true, save: true },
      );
    },
  };
}

/** What the shell tells the app about its plug-ins: it reads their names and methods out of the same sources. */
function pluginHeaders() {
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8')) as { dependencies: object };
  const inherited = methods(readFileSync(join(shell, 'java/com/getcapacitor/Plugin.java'), 'utf8'));
  return Object.keys(dependencies)
    .flatMap(name => nativeSources(join(packages, name, 'android/src/main')))
    .flatMap(source => {
      const name = /@CapacitorPlugin\([^)]*?name = "(\w+)"/.exec(source)?.[1];
      return name ? [{ name, methods: [...methods(source), ...inherited] }] : [];
    });
}

function nativeSources(folder: string): string[] {
  try {
    return readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter(file => /\.(java|kt)$/.test(file))
      .map(file => readFileSync(join(folder, file), 'utf8'));
  } catch {
    return []; // An ordinary library.
  }
}

const methods = (source: string) =>
  [...source.matchAll(/@PluginMethod(?:\((.*)\))?\s[^{]*?(?:void|fun) (\w+)\(/g)].map(([, answer = '', name]) => ({
    name,
    rtype: /RETURN_NONE/.test(answer) ? undefined : /RETURN_CALLBACK/.test(answer) ? 'callback' : 'promise',
  }));
