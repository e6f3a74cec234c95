import type { SentAttachment } from '../../src/records/media.ts';
import { LONGEST } from '../../src/text/lengths.ts';
import { AUDIENCE_MARKS, audienceMark, isAudienceMark } from '../../src/text/tags.ts';
import type { Database } from '../data/database.ts';
import type { Read } from '../http/fields.ts';
import {
  anything,
  attachments,
  encodedDraft,
  hashtagNames,
  line,
  object,
  oneOf,
  optional,
  wholeNumber,
  withDefault,
} from '../http/fields.ts';
import { missing, refuse } from '../http/refusal.ts';
import type { Call } from '../http/route.ts';
import { storeAttachments } from './addresses.ts';
import { indexCard } from './card-search.ts';
import { hashtagIds, hashtagsIn } from './hashtags.ts';
import { linkPreviewFor } from './link-previews.ts';
import { storeText } from './mentions.ts';
import { notifyOfCard } from './notifications.ts';
import { randomName } from './secrets.ts';
import type { Viewer } from './viewer.ts';
import { sentShape, storeOnce } from './sending.ts';
import { notifyOfShare, shareAgain } from './sharing.ts';
import { findCard } from './visibility.ts';
import type { CardRow } from './visibility.ts';
import { findOwnZone } from './zone-rights.ts';
import type { ZoneStanding } from './zone-rights.ts';

const mostTags = 30;
const tooManyTags = {
  english: `Sorry, a card can have ${mostTags} #tags at most`,
  hindi: `माफ़ कीजिए, एक कार्ड में ज़्यादा से ज़्यादा ${mostTags} #टैग हो सकते हैं`,
};
const needsTag = {
  english: 'To post the card, add at least one #tag..',
  hindi: 'कार्ड पोस्ट करने के लिए कम से कम एक #टैग लगाएँ..',
};

/** What every kind of card is published with. */
export const cardShape = {
  ...sentShape,
  title: encodedDraft,
  description: withDefault(encodedDraft, ''),
  attachments,
  hashtags: hashtagNames,
  target_method: withDefault(oneOf('everyone', 'age_range', 'location', 'gender'), 'everyone'),
  target_values: anything,
  original_story_id: optional(line),
  zone_id: withDefault(line, ''),
};

type Written = Omit<Read<typeof cardShape>, 'attachments'> & { attachments: SentAttachment[] };
type Kind = Pick<CardRow, 'type'> &
  Partial<Pick<CardRow, 'poll_type' | 'review_type' | 'link' | 'domain' | 'cover_image' | 'link_preview'>>;

/** Publishes a card as the identity in use. `complete` adds what only its kind has. */
export function publishCard(
  call: Pick<Call, 'db' | 'viewer' | 'outbox'>,
  written: Written,
  kind: Kind,
  complete: (cardId: number) => void = () => undefined,
): void {
  storeOnce(call, 'card', written, () => {
    const id = addCard(call, written, kind);
    complete(id);
    return id;
  });
}

function addCard(call: Pick<Call, 'db' | 'viewer' | 'outbox'>, written: Written, kind: Kind): number {
  const { db, viewer } = call;
  if (!written.title.trim()) missing('title');
  const zone = written.zone_id ? findOwnZone(db, viewer, written.zone_id) : undefined;
  const title = storeText(db, viewer, written.title, LONGEST.card);
  const description = storeText(db, viewer, written.description, LONGEST.card);
  const original = written.original_story_id ? shareAgain(db, viewer, written.original_story_id, title) : null;
  const audience = audienceOf(viewer, zone, written.hashtags);
  const now = Date.now();
  // While the clock was ahead, cards got times that have yet to come. They would stand above this one until then.
  db.run('UPDATE cards SET published_at = :now WHERE deleted_at IS NULL AND published_at > :now', { now });
  const id = db.insert('cards', {
    author_id: viewer.identityId,
    published_at: now,
    title,
    description,
    attachments: storeAttachments(db, viewer, written.attachments),
    link_preview: linkPreviewFor(written.title, written.description),
    zone_id: zone?.id ?? null,
    private_zone_id: zone?.zone_type === 'PRIVATE' ? zone.id : null,
    audience,
    target_method: written.target_method,
    target_values: JSON.stringify(targetOf(written)),
    original_card_id: original,
    channel: randomName(),
    ...kind,
  });
  tagsOf(db, viewer, written, !audience && zone?.zone_type !== 'PRIVATE').forEach((tag, position) =>
    db.insert('card_hashtags', { card_id: id, hashtag_id: tag, position }),
  );
  indexCard(db, id);
  if (zone) call.outbox.zone(zone.id);
  const card = findCard(db, viewer, String(id));
  notifyOfCard(call, card, 'mention', { texts: [title, description] });
  if (original !== null) notifyOfShare(call, original);
  return id;
}

/** Those that its writer chose and those of the title, of which further ones are just words. */
function tagsOf(db: Database, viewer: Viewer, { hashtags, title }: Written, forEverybody: boolean): number[] {
  if (hashtags.length > mostTags) refuse(tooManyTags);
  const names = [...hashtags, ...hashtagsIn(title)].slice(0, mostTags);
  const tags = hashtagIds(db, viewer, names);
  // Meant for the members of a zone, and without a #tag, it would go to the whole community.
  return !tags.length && forEverybody && names.some(isAudienceMark) ? refuse(needsTag) : tags;
}

/** Zone members are addressed by those who lead the zone, followers by leaders. A mask has no roles. */
function audienceOf(viewer: Viewer, zone: ZoneStanding | undefined, hashtags: string[]): CardRow['audience'] {
  if (!zone || viewer.masked) return null;
  const mark = AUDIENCE_MARKS.find(name => hashtags.some(tag => audienceMark(tag) === name));
  if (mark === 'allmembers' && (zone.is_founder || zone.is_leader)) return mark;
  return mark === 'allfollowers' && zone.is_leader ? mark : null;
}

const ageBand = object({ min: wholeNumber(0, 150), max: wholeNumber(0, 150) });
const part = withDefault(line, null);
const place = object({ country: part, state: part, city: part, sublocality: part, name: part });

function targetOf({ target_method, target_values }: Pick<Written, 'target_method' | 'target_values'>): unknown {
  if (target_method === 'age_range') return ageBand(target_values, '"target_values"');
  if (target_method !== 'location')
    return typeof target_values === 'string' ? line(target_values, '"target_values"') : '';
  // Every list brings it along, so what the phone's map service has said of the place stays away.
  return { ...place(target_values ?? missing('place'), '"target_values"'), components: {} };
}
