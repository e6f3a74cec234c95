/*
 * Keeps the fixed texts of the plain pages outside the app and turns any Page into a complete HTML
 * document. A Page is data without markup, taken from the table here or built elsewhere, as
 * confirmationPage does. pageMarkup escapes its words while putting them into the template, adds
 * the style sheet, and ends with either a button or a link to the app. Headings of parts get ids
 * from anchorOf, so that a link can lead straight to one.
 */
import { wordsIn } from '../../src/records/common.ts';
import type { Language } from '../../src/records/common.ts';

/**
 * Its strings are plain text: markup written into them would show as characters. Only title and
 * text are required, and text may be an empty list, as when confirmationPage refuses a name that
 * already has an owner.
 */
export interface Page {
  /**
   * Used twice, as the title of the browser's tab and as the main heading.
   */
  title: string;
  /** Paragraphs of plain text. */
  text: string[];
  /**
   * The address of an image, shown above the text.
   */
  picture?: string;
  /** What follows under headings of its own. */
  parts?: { title: string; text: string }[];
  /** Sends the page's own address once more, as a POST; in place of the way to the app. */
  button?: string;
  /**
   * The language the words are already written in; nothing here translates them. It sets the
   * document's lang and the wording of the link to the app, and is English if left out.
   */
  language?: Language;
}

/** For whoever follows an invitation, and for members who look for a newer version. */
const toGetIn = [
  'Open the app and sign in with your e-mail address. A code will be sent to it; that of an invitation isn’t needed.',
  'The app runs in your browser, always in its latest version.',
];

/** What an edition's settings link to, in a plain form of its own. */
export const pages: Record<string, Page> = {
  home: {
    title: 'One community, wherever you live',
    text: [
      'We are people who studied, taught or worked in the same place and like to stay in touch.',
      'Members ask each other for advice, share what they have made, and meet in zones about the things they care for.',
    ],
  },
  product: {
    title: 'A community in your pocket',
    text: [
      'Cards instead of endless posts: ask a question, start a poll, get a rating, tell a story.',
      'Follow the #tags that matter to you, and put on a mask when you would rather not say who you are.',
    ],
  },
  card: {
    title: 'Somebody shared a card with you',
    text: [
      'Cards are read by the members of the community, in the app.',
      'If you aren’t one yet, ask whoever sent you this link for an invitation.',
    ],
  },
  privacy: {
    title: 'Privacy',
    text: [
      'What you write on your membership card is seen by other members, except for the rows that say otherwise.',
      'What you write under your mask is never connected with your name.',
      'You can leave at any time. Ask those who run the community, and they will close your account.',
    ],
  },
  terms: {
    title: 'Terms of use',
    text: [
      'Be kind, be honest, and write only what you would say to a friend across the table.',
      'What is shown in a private zone stays there.',
      'Report a card that hurts others from its menu. Those who run the community read it, and can take the card down or close an account.',
    ],
  },
  room: {
    title: 'Meeting room',
    text: ['Start a meeting from the chat of your zone, and everybody there gets the link.'],
  },
  meeting: {
    title: 'Meetings',
    text: ['Open the link of a meeting in your chat to join it. A link works for an hour.'],
  },
  android: { title: 'The app for Android', text: toGetIn },
  ios: { title: 'The app for iPhone', text: toGetIn },
};

/**
 * The rules take their colours from the variables, and the dark scheme only replaces those, so a
 * colour written directly into a rule would stay the same in both. The rule for h2:target marks
 * the heading that a link has led to.
 */
const style = `
  :root { color-scheme: light dark; --ground: #edf2f3; --card: #fff; --ink: #12272d; --quiet: #52666c; --accent: #00758a; }
  @media (prefers-color-scheme: dark) { :root { --ground: #0b1417; --card: #152126; --ink: #e8f0f2; --quiet: #a3b5bb; --accent: #49bacd; } }
  body { margin: 0; padding: 24px 16px; background: var(--ground); color: var(--ink); font: 16px/24px system-ui, sans-serif; }
  main { max-width: 560px; margin: auto; padding: 24px; border-radius: 12px; background: var(--card); overflow-wrap: anywhere; }
  h1 { margin: 8px 0 16px; font-size: 28px; line-height: 36px; }
  h2 { margin: 32px 0 0; font-size: 17px; line-height: 24px; }
  h2 + p { margin-top: 4px; }
  h2:target { color: var(--accent); }
  img { display: block; width: 100%; height: auto; border-radius: 12px; }
  header { color: var(--quiet); }
  a { display: inline-block; padding: 10px 0; color: var(--accent); }
  button { width: 100%; padding: 12px; border: 0; border-radius: 24px; background: var(--accent); color: var(--card); font: inherit; }`;

/** For the page's `lang`. */
const codes = {
  english: 'en',
  hindi: 'hi',
};

/** `from` says who publishes the page. */
export function pageMarkup(
  from: string,
  { title, text, picture, parts = [], button, language = 'english' }: Page,
): string {
  const paragraph = (words: string) => `<p>${escaped(words)}</p>`;
  // Goes into the template unescaped, which works because both wordings are fixed here and hold no
  // special signs.
  const toTheApp = wordsIn({ english: 'Open the app', hindi: 'ऐप खोलें' }, language);
  // Whatever comes from outside this function passes through escaped or anchorOf. The style sheet
  // is inserted raw, since browsers don't decode character references inside a style element.
  // Absent optional pieces leave just an empty line.
  return `<!doctype html>
<html lang="${wordsIn(codes, language)}">
<head><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${escaped(title)}</title><style>${style}</style></head>
<body><main><header>${escaped(from)}</header><h1>${escaped(title)}</h1>
${picture ? `<img src="${escaped(picture)}" alt="">` : ''}
${text.map(paragraph).join('\n')}
${parts.map(part => `<h2 id="${anchorOf(part.title)}">${escaped(part.title)}</h2>${paragraph(part.text)}`).join('\n')}
${button ? `<form method="post"><button>${escaped(button)}</button></form>` : `<a href="/">${toTheApp}</a>`}</main></body>
</html>`;
}

/** The name under which a heading of a page is found. */
export function anchorOf(heading: string): string {
  // Each run of other characters becomes one hyphen: "E-mail & phone" gives e-mail-phone. The
  // filter drops the empty pieces that signs at either end leave, so "What's new?" gives
  // what-s-new without a trailing hyphen. Changing this breaks links to headings that are already
  // in use.
  return heading
    .toLowerCase()
    .split(/[^a-z0-9]+/)
    .filter(Boolean)
    .join('-');
}

/**
 * Replaces the five signs that have a meaning in HTML by numeric references, the ampersand by
 * number 38 for instance. Quotes are among them because the result also stands inside attributes.
 * It works in a single pass, so the ampersands it inserts aren't replaced again; calling it twice
 * on the same text would make the references visible.
 */
function escaped(text: string): string {
  return text.replace(/[&<>"']/g, sign => `&#${sign.charCodeAt(0)};`);
}
