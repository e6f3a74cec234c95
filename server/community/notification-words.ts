import { wordsIn } from '../../src/records/common.ts';
import type { Language, Words } from '../../src/records/common.ts';
import type { People } from './people.ts';

/** What notifications, push messages and invitations to meetings say, each in its reader's language. */
const phrases = {
  comment: { english: '{name} commented on {whose} card', hindi: '{name} ने {whose} कार्ड पर कमेंट किया' },
  comment_too: { english: '{name} also commented on {whose} card', hindi: '{name} ने भी {whose} कार्ड पर कमेंट किया' },
  reply: { english: '{name} replied to your comment', hindi: '{name} ने आपके कमेंट का जवाब दिया' },
  mention: { english: '{name} mentioned you', hindi: '{name} ने आपका ज़िक्र किया' },
  recommendation: { english: '{name} answered {whose} question', hindi: '{name} ने {whose} सवाल का जवाब दिया' },
  share: { english: '{name} reposted {whose} card', hindi: '{name} ने {whose} कार्ड को रीपोस्ट किया' },
  like: { english: 'Somebody likes {whose} card', hindi: 'किसी ने {whose} कार्ड को पसंद किया' },
  vote: { english: 'Somebody voted on {whose} card', hindi: 'किसी ने {whose} कार्ड पर वोट दिया' },
  rating: { english: 'Somebody rated {whose} card', hindi: 'किसी ने {whose} कार्ड को रेटिंग दी' },
  zone_invite: { english: 'You are invited to a zone', hindi: 'आपको एक ज़ोन में बुलाया गया है' },
  message: { english: '{name} wrote to you', hindi: '{name} ने आपको मैसेज भेजा' },
  zone_message: { english: '{name} wrote in {zone}', hindi: '{name} ने {zone} में मैसेज भेजा' },
  meeting: {
    english: '{name} invites you to the meeting "{topic}": {address}',
    hindi: '{name} ने आपको मीटिंग "{topic}" में बुलाया है: {address}',
  },
} satisfies Record<string, Words>;

/** What members find in their list of notifications. */
export type Cause = Exclude<keyof typeof phrases, 'comment_too' | 'message' | 'zone_message' | 'meeting'>;

/** Whose card it is: the reader's own, that of who acted, somebody else's, or one that the reader can't see any more. */
const owners = {
  reader: { english: 'your', hindi: 'आपके' },
  actor: { english: 'their own', hindi: 'अपने' },
  other: { english: '{owner}’s', hindi: '{owner} के' },
  unknown: { english: 'a', hindi: 'एक' },
} satisfies Record<string, Words>;

/** A phrase with its gaps filled. What fills one may have braces of its own. */
export function phrase(name: keyof typeof phrases, language: Language, gaps: Record<string, string>): string {
  return wordsIn(phrases[name], language).replace(/\{(\w+)\}/g, (_gap, part) => gaps[part]);
}

/** Who did what on whose card, in the reader's words. The identities are those that acted and wrote. */
export function tellEvent(
  { cause, actor_id, author_id }: { cause: Cause; actor_id: number | null; author_id: number | null },
  readerId: number,
  language: Language,
  people: People,
): string {
  const owner = ownerOf(author_id, actor_id, readerId);
  const nameOf = (id: number | null) => (id === null ? '' : people.nameOf(id, language));
  return phrase(cause === 'comment' && owner === 'other' ? 'comment_too' : cause, language, {
    name: nameOf(actor_id),
    whose: wordsIn(owners[owner], language).replace('{owner}', () => nameOf(author_id)),
  });
}

function ownerOf(author: number | null, actor: number | null, reader: number): keyof typeof owners {
  if (author === null) return 'unknown';
  if (Math.abs(author) === reader) return 'reader';
  return author === actor ? 'actor' : 'other';
}
