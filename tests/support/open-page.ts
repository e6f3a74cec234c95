import type { Page } from 'playwright-core';
import { expect } from 'vitest';

type Kind = 'push' | 'popover' | 'modal';

/** How a page or popover is opened. */
export interface Way {
  kind: Kind;
  params?: object;
  cssClass?: string;
}

type Navigation = Record<Kind, (name: string, params: object, options: object) => Promise<unknown>> & {
  opening: Set<string>;
  pop(): Promise<boolean>;
};

interface Stack extends HTMLElement {
  canGoBack(): Promise<boolean>;
  delegate: { applicationRef: { components: { instance: { navigation: Navigation } }[] } };
}

/** Takes the app's own navigation out of the stack of pages, and counts the answers that the app is still reading. */
export async function holdNavigation(phone: Page): Promise<void> {
  await phone.evaluate(() => {
    const stack = document.querySelector<Stack>('ion-nav')!;
    const { navigation } = stack.delegate.applicationRef.components[0].instance;
    Object.assign(globalThis, { stack, navigation, reading: 0 });
    const counted = <T>(answer: Promise<T>) => {
      reading++;
      // By then the app has begun what follows from it.
      return answer.finally(() => setTimeout(() => reading--));
    };
    const { fetch } = globalThis;
    const { json } = Response.prototype;
    globalThis.fetch = (...asked) => counted(fetch(...asked));
    Response.prototype.json = function () {
      return counted(json.call(this));
    };
  });
}

declare const stack: Stack;
declare const navigation: Navigation;
declare let reading: number;

/**
 * Opens a page or popover by its name in `pages.ts`, also one to which no control leads. A parameter that is a signal is
 * given as `{ signal: value }`, a promise that never ends as `{ pending: true }`.
 */
export async function openPage(phone: Page, name: string, { kind, params = {}, cssClass }: Way): Promise<void> {
  await phone.evaluate(
    ({ kind, name, params, cssClass }) => {
      const given = Object.entries(params).map(([key, value]) => {
        if (value?.signal) return [key, () => value.signal];
        return [key, value?.pending ? new Promise(() => undefined) : value];
      });
      const event = { push: 'ionViewDidEnter', popover: 'ionPopoverDidPresent', modal: 'ionModalDidPresent' }[kind];
      return new Promise<void>((opened, failed) => {
        document.addEventListener(event, () => opened(), { capture: true, once: true });
        setTimeout(() => failed(new Error(`${name} never opened`)), 10_000);
        navigation[kind](name, Object.fromEntries(given), { cssClass }).catch(failed);
      });
    },
    { kind, name, params, cssClass },
  );
}

/** Closes whatever lies over the first page. What is closing already needs time to do so. */
export async function closeAll(phone: Page): Promise<void> {
  await phone.evaluate(async () => {
    const overlays = () =>
      document.querySelectorAll<Stack & { dismiss(): Promise<boolean> }>(
        'ion-popover, ion-modal, ion-alert, ion-toast',
      );
    for (let open = overlays(); open.length; open = overlays()) {
      const isClosing = !(await open[open.length - 1].dismiss());
      if (isClosing) await new Promise(requestAnimationFrame);
    }
    for (let closing: Element | null = null; await stack.canGoBack();) {
      const top = stack.querySelector(':scope > .ion-page:last-child');
      if (top === closing) await new Promise(requestAnimationFrame);
      else await navigation.pop();
      closing = top;
    }
  });
}

/** Answers a function that waits until nothing is on its way any more, neither from the server nor onto the screen. */
export function watch(phone: Page): () => Promise<void> {
  const underWay = new Set<unknown>();
  phone.on('request', request => {
    if (request.resourceType() !== 'media') underWay.add(request);
  });
  phone.on('requestfinished', request => underWay.delete(request));
  phone.on('requestfailed', request => underWay.delete(request));
  const isStill = () =>
    phone.evaluate(async () => {
      await new Promise(drawn => requestAnimationFrame(() => requestAnimationFrame(drawn)));
      return !reading && !navigation.opening.size && !document.querySelector('ion-loading');
    });
  return async () => {
    await expect.poll(async () => !underWay.size && (await isStill()) && !underWay.size, { interval: 20 }).toBe(true);
  };
}
