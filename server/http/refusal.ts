import { wordsIn } from '../../src/records/common.ts';
import type { Language, Words } from '../../src/records/common.ts';
import { HAS_LEFT, INVALID_TOKEN, IS_SUSPENDED, LOGIN_EXPIRED } from '../../src/records/refusals.ts';

export { wordsIn };

/**
 * A request that is turned down, with the reason in words for the member.
 * Thrown, it undoes what the request has stored; returned by a route, it keeps it.
 */
export class Refusal extends Error {
  readonly words: Words;
  readonly httpStatus: number;

  constructor(words: Words, httpStatus = 400) {
    super(words.english);
    this.words = words;
    this.httpStatus = httpStatus;
  }

  in(language: Language): string {
    return wordsIn(this.words, language);
  }
}

/** For whoever writes a program: the app never sends what is refused in these words. */
export function inEnglish(text: string): Words {
  return { english: text, hindi: text };
}

export const sessionExpired = inEnglish(LOGIN_EXPIRED);
export const invalidToken = inEnglish(INVALID_TOKEN);
export const invalidCode = { english: 'Sorry, this code is not valid', hindi: 'माफ़ कीजिए, यह कोड सही नहीं है' };
export const hasLeft = inEnglish(HAS_LEFT);
export const isSuspended = inEnglish(IS_SUSPENDED);

export function refuse(words: Words): never {
  throw new Refusal(words);
}

/** A request that isn't in the agreed form. */
export function malformed(reason: string): never {
  throw new Refusal(inEnglish(reason));
}

const wanted = {
  picture: { english: 'Please choose a picture', hindi: 'कृपया फ़ोटो चुनें' },
  place: { english: 'Please choose a place', hindi: 'कृपया जगह चुनें' },
  rating: { english: 'Please provide a rating', hindi: 'कृपया रेटिंग दें' },
  text: { english: 'Please write something first', hindi: 'कृपया पहले कुछ लिखें' },
  title: { english: 'Please provide a title', hindi: 'कृपया शीर्षक लिखें' },
};

/** For what several requests can't do without. */
export function missing(what: keyof typeof wanted): never {
  throw new Refusal(wanted[what]);
}

export function notAllowed(
  words: Words = { english: 'Sorry, you are not allowed to do this', hindi: 'माफ़ कीजिए, आपको इसकी अनुमति नहीं है' },
): never {
  throw new Refusal(words, 403);
}

export function tooLarge(megabytes: number): Words {
  return { english: `Sorry, this is larger than ${megabytes} MB`, hindi: `माफ़ कीजिए, यह ${megabytes} MB से बड़ी है` };
}

const things = {
  card: 'कार्ड',
  chat: 'चैट',
  comment: 'कमेंट',
  file: 'फ़ाइल',
  language: 'भाषा',
  leader: 'लीडर',
  meeting: 'वीडियो कॉल',
  member: 'सदस्य',
  message: 'मैसेज',
  notification: 'नोटिफ़िकेशन',
  option: 'विकल्प',
  question: 'सवाल',
  reply: 'जवाब',
  zone: 'ज़ोन',
};

/** For what doesn't exist and for what the viewer may not see: the answer doesn't tell which. */
export function notFound(what: keyof typeof things): never {
  const name = what === 'meeting' ? 'video call' : what;
  const words = { english: `Sorry, this ${name} is not available`, hindi: `माफ़ कीजिए, यह ${things[what]} उपलब्ध नहीं है` };
  throw new Refusal(words, 404);
}
