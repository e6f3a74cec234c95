import type { Page } from 'playwright-core';

/** Written alike in every language: ages and times, proper names, and what has to be found in a language one can't read. */
const ALIKE = [
  /#[\w+]+/g,
  /\b\d+ ?(mins?|yrs?|months?|weeks?|days?|am|pm|[mhdDWY])\b( ago)?/g,
  /\b(now|Jan|Feb|Mar|Apr|May|Jun|Jul|Aug|Sep|Oct|Nov|Dec)\b/gi,
  /\b(Merrow|Agora|Zoom|Notification Settings|SET LANGUAGE|English|CANCEL)\b/g,
];

/** What the server asks newcomers: its own words, except for the #tags that they may choose. */
const OWN_WORDS = /\/(onboarding\/labels|qcard\/list)\b/;

/**
 * Answers a function that finds what the app itself says in Latin letters: whatever members haven't sent. For a member
 * whose language has other letters.
 */
export function listenForEnglish(phone: Page): () => Promise<string[]> {
  const sent = new Set<string>();
  const collect = (value: unknown): void => {
    if (typeof value === 'string') sent.add(value.trim());
    if (!value || typeof value !== 'object') return;
    Object.values(value).forEach(collect);
    // The app greets by the first name.
    if ('name' in value) sent.add(String(value.name).split(' ')[0]);
  };
  phone.on('response', answer => {
    if (OWN_WORDS.test(answer.url())) return;
    if (answer.headers()['content-type']?.includes('json')) answer.json().then(collect, () => undefined);
  });
  const isEnglish = (text: string) => {
    const known = [...sent].filter(one => one.length > 2 && text.includes(one)).sort((a, b) => b.length - a.length);
    return /[a-z]{2}/i.test([...known, ...ALIKE].reduce((rest: string, part) => rest.replaceAll(part, ''), text));
  };
  return async () => (await phone.evaluate(latinTexts)).filter(isEnglish).map(text => `Says in English "${text}"`);
}

/** Runs in the page. What members write has a direction of its own. */
function latinTexts(): string[] {
  const overlay = [...document.querySelectorAll('ion-popover, ion-modal, ion-alert')].at(-1);
  const screen = overlay ?? document.querySelector('ion-nav > .ion-page:not(.ion-page-hidden)')!;
  const texts = new Set<string>();
  const walker = document.createTreeWalker(screen, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) {
    const parent = walker.currentNode.parentElement!;
    if (parent.checkVisibility() && !parent.closest('[dir=auto], bdi, style')) texts.add(walker.currentNode.nodeValue!);
  }
  for (const one of screen.querySelectorAll('[aria-label], [placeholder], [title], [alt]')) {
    if (!one.checkVisibility() || one.matches('button[dir=auto]')) continue;
    for (const name of ['aria-label', 'placeholder', 'title', 'alt']) texts.add(one.getAttribute(name) ?? '');
  }
  return [...texts].map(text => text.trim()).filter(text => /[a-z]{2}/i.test(text));
}
