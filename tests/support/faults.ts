import axe from 'axe-core';
import type { Page } from 'playwright-core';

/** Longer than anything in the app moves. */
const LONGEST_MOVE_MS = 2000;

/** What is wrong with the screen as it stands, in a line each: for whoever looks, taps or listens. */
export async function faultsOf(phone: Page): Promise<string[]> {
  // What moves has no place yet. Beyond the screen the browser may hold it still, and it would never end.
  await phone.evaluate(longest => {
    const isSeen = ({ target }: KeyframeEffect) => target?.checkVisibility({ contentVisibilityAuto: true });
    const moving = document.getAnimations().filter(({ effect, playState }) => {
      const ends = effect?.getTiming().iterations !== Infinity;
      return ends && playState === 'running' && isSeen(effect as KeyframeEffect);
    });
    const still = Promise.allSettled(moving.map(({ finished }) => finished));
    return Promise.race([still, new Promise(resolve => setTimeout(resolve, longest))]);
  }, LONGEST_MOVE_MS);
  return [...(await phone.evaluate(lookOver)), ...(await listen(phone))];
}

async function listen(phone: Page): Promise<string[]> {
  if (!(await phone.evaluate(() => 'axe' in globalThis))) await phone.evaluate(axe.source);
  const { violations } = await phone.evaluate(() => {
    const overlay = [...document.querySelectorAll('ion-popover, ion-modal, ion-alert, ion-menu.show-menu')].at(-1);
    return (globalThis as unknown as { axe: typeof axe }).axe.run(overlay ?? document, {
      rules: {
        // Dialogs and the tab bar stand beside the page's main part.
        region: { enabled: false },
        // The browser lets the keyboard scroll by itself.
        'scrollable-region-focusable': { enabled: false },
      },
      resultTypes: ['violations'],
    });
  });
  return violations.flatMap(({ help, nodes }) => nodes.map(({ html }) => `${help}: ${html.slice(0, 300)}`));
}

/** Runs in the page. */
function lookOver(): string[] {
  const faults = new Set<string>();
  const { clientWidth: width, clientHeight: height } = document.documentElement;
  const screen =
    [...document.querySelectorAll('ion-popover, ion-modal, ion-alert, ion-menu.show-menu')].at(-1) ??
    document.querySelector('ion-nav > .ion-page:not(.ion-page-hidden)')!;

  const styles = new Map<Element, CSSStyleDeclaration>();
  const styleOf = (one: Element) => {
    const style = styles.get(one) ?? getComputedStyle(one);
    styles.set(one, style);
    return style;
  };
  const CONTROLS = 'button, a[href], input, textarea, select, [role=button]';
  const describe = (one: Element) => {
    const start = `<${one.localName} class="${one.getAttribute('class') ?? ''}">`;
    return `${start} ${(one.getAttribute('aria-label') ?? one.textContent ?? '').trim().slice(0, 40)}`;
  };
  const above = (one: Element): Element | null =>
    one.assignedSlot ?? one.parentElement ?? (one.getRootNode() as ShadowRoot).host ?? null;
  const isSeen = (one: Element) => one.checkVisibility({ opacityProperty: true, visibilityProperty: true });
  const scrolls = (way: string) => way === 'auto' || way === 'scroll';
  const clips = (way: string) => way === 'hidden' || way === 'clip';
  const isSurface = ({ backgroundColor, borderRightWidth }: CSSStyleDeclaration) =>
    !backgroundColor.endsWith(', 0)') || parseFloat(borderRightWidth) > 0;

  /** What happens to a line of text or a control on its way to the eye; "hidden" when nothing of it is meant to be seen. */
  const fate = (line: DOMRect, start: Element): string | undefined => {
    let [sideways, down, lies] = [false, false, false];
    for (let one: Element | null = start; one; one = above(one)) {
      const style = styleOf(one);
      if (style.display === 'contents' || style.display === 'inline') continue;
      const box = one.getBoundingClientRect();
      sideways ||= scrolls(style.overflowX) && one.scrollWidth > one.clientWidth;
      down ||= scrolls(style.overflowY);
      const isOver = !sideways && (line.right > box.right + 1 || line.left < box.left - 1);
      const spare = line.height * 0.3;
      if (clips(style.overflowX) && isOver) {
        if (box.width < 2 || line.left >= box.right || line.right <= box.left) return 'hidden';
        return style.textOverflow === 'ellipsis' ? undefined : `is cut by ${describe(one)}`;
      }
      if (!down && clips(style.overflowY) && (line.bottom > box.bottom + spare || line.top < box.top - spare)) {
        if (box.height < 2 || line.top >= box.bottom - spare || line.bottom <= box.top + spare) return 'hidden';
        return `is cut through by ${describe(one)}`;
      }
      if (isOver && !lies && isSurface(style)) return `runs over ${describe(one)}`;
      lies ||= isSurface(style) || style.position === 'absolute';
      if (style.position === 'fixed') break;
    }
    return !sideways && (line.right > width + 1 || line.left < -1) ? 'runs over the edge' : undefined;
  };

  const linesOf = (one: Node) => {
    const range = document.createRange();
    range.selectNodeContents(one);
    return [...range.getClientRects()].filter(line => line.width > 1);
  };
  const isPainted = (one: Element, x: number, y: number) => {
    const isAt = ({ left, right, top, bottom }: DOMRect) => x >= left && x <= right && y >= top && y <= bottom;
    // A control takes taps beyond its edge, too.
    if (!isAt(one.getBoundingClientRect())) return false;
    const words = [...one.childNodes].filter(({ nodeName }) => nodeName === '#text');
    return isSurface(styleOf(one)) || one.matches('img, svg, svg *, video') || words.flatMap(linesOf).some(isAt);
  };
  const isShown = (x: number, y: number, start: Element) => {
    for (let one: Element | null = start; one; one = above(one)) {
      const { overflowX, overflowY, display } = styleOf(one);
      if (display === 'inline' || display === 'contents' || (overflowX === 'visible' && overflowY === 'visible'))
        continue;
      const { left, right, top, bottom } = one.getBoundingClientRect();
      if (x < left || x > right || y < top || y > bottom) return false;
    }
    return true;
  };
  /** What a finger would meet there in place of this. */
  const over = (x: number, y: number, one: Element): Element | undefined => {
    const found = document.elementFromPoint(x, y);
    if (!found || found.contains(one) || one.contains(found) || found.closest('label')?.control === one)
      return undefined;
    // Nothing is seen of what has no colour, but it takes the taps.
    return isShown(x, y, one) && (one.matches(CONTROLS) || isPainted(found, x, y)) ? found : undefined;
  };
  /** The first thing that lies over one of these boxes. */
  const coverOf = (boxes: DOMRect[], one: Element) =>
    boxes
      .flatMap(({ left, right, top, bottom }) =>
        [left + 3, (left + right) / 2, right - 3].map(x => over(x, (top + bottom) / 2, one)),
      )
      .find(Boolean);
  /** What lies under a bar can be scrolled out from under it. */
  const stayUnder = (boxes: () => DOMRect[], one: Element) => {
    // Of what is so tall, a part always lies under a bar.
    if (one.getBoundingClientRect().height > height / 2 || !coverOf(boxes(), one)) return;
    one.scrollIntoView({ block: 'center', inline: 'nearest' });
    const cover = coverOf(boxes(), one);
    if (cover) faults.add(`Lies under ${describe(cover)}: ${describe(one)}`);
  };

  const spoilt = /\b(undefined|null|NaN)\b|\[object |\{\{/;
  const walker = document.createTreeWalker(screen, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) {
    const text = walker.currentNode as Text;
    const parent = text.parentElement!;
    if (!text.data.trim() || parent.closest('style, script, svg') || !isSeen(parent)) continue;
    if (spoilt.test(text.data)) faults.add(`Says "${text.data.trim().slice(0, 80)}"`);
    const seen = () => linesOf(text).filter(line => fate(line, parent) !== 'hidden');
    for (const line of seen()) {
      const how = fate(line, parent);
      if (how) faults.add(`"${text.data.trim().slice(0, 40)}" ${how}`);
    }
    stayUnder(seen, parent);
  }

  for (const one of screen.querySelectorAll('*')) {
    for (const name of ['aria-label', 'placeholder', 'title', 'alt'])
      if (spoilt.test(one.getAttribute(name) ?? ''))
        faults.add(`Is called "${one.getAttribute(name)}": ${describe(one)}`);
  }

  for (const control of screen.querySelectorAll(CONTROLS)) {
    if (!isSeen(control) || !control.getBoundingClientRect().width) continue;
    const how = fate(control.getBoundingClientRect(), above(control)!);
    if (how && how !== 'hidden') faults.add(`A control ${how}: ${describe(control)}`);
    if (!control.matches(':disabled') && how !== 'hidden') stayUnder(() => [control.getBoundingClientRect()], control);
  }
  return [...faults];
}
