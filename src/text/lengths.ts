import type { Words } from '../records/common.ts';
import { type Draft, mentionsIn } from './mentions.ts';

/** The most characters of what members write, as they read it. The server refuses more, in these words. */
export const LONGEST = {
  /** Title and text of a card, and whatever else has several lines. */
  card: 3000,
  /** Comments, replies and chat messages. */
  comment: 10_000,
  /** Names, and all that is written in one line. */
  line: 200,
  tag: 100,
} as const;
export const TOO_LONG: Words = {
  english: 'Oops, sorry! You exceeded the allowed text content limit',
  hindi: 'उफ़, माफ़ कीजिए! यह तय सीमा से ज़्यादा लंबा है',
};

/** In one text. */
export const MOST_MENTIONS = 20;
export const TOO_MANY_MENTIONS: Words = {
  english: `Sorry, a text can mention ${MOST_MENTIONS} members at most`,
  hindi: `माफ़ कीजिए, एक बार में ज़्यादा से ज़्यादा ${MOST_MENTIONS} सदस्यों का ज़िक्र किया जा सकता है`,
};

/** What the server would say against a text that is too long for its kind. */
export function refusalOf(draft: Draft, longest: number): Words | undefined {
  const mentions = mentionsIn(draft).length;
  if (mentions > MOST_MENTIONS) return TOO_MANY_MENTIONS;
  // The brackets around a name are never seen.
  return draft.text.trim().length - 2 * mentions > longest ? TOO_LONG : undefined;
}
