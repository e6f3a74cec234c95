import { cardMethod, type CardMethod, type FeedItem, type Story } from '../../records/card';
import type { Id, Language, Words } from '../../records/common';
import type { SentAttachment } from '../../records/media';
import type { LocationAddress, MemberProfile } from '../../records/members';
import type { AgeBand, ShowcaseCreateRequest, StoryCreateRequest } from '../../records/new-card';
import { fromBase64, toBase64 } from '../../text/encode';
import { LONGEST, TOO_LONG } from '../../text/lengths';
import { convertIdToText, type Draft, NO_TEXT, sentTitle } from '../../text/mentions';
import { isAudienceMark } from '../../text/tags';
import { attachmentsOf, NO_MEDIA, type PickedMedia, withPicked } from '../media/picked-media';
import { isSameText } from '../writing/sending';
import type { ComposerVariant } from './composer-variants';

export type ComposedKind = 'post' | 'rate' | 'poll' | 'ask';

/** A card that the member is writing. */
export interface CardDraft {
  readonly kind: ComposedKind;
  readonly title: Draft;
  readonly media: PickedMedia;
  readonly options: readonly string[];
  readonly tags: readonly string[];
  /** Stands in the field for tags and isn't one yet. */
  readonly typedTag: string;
  /** The value stays while the switch is off. */
  readonly ownRating: { readonly on: boolean; readonly value: number | null };
  /** A band or place comes with a card that is shared again. */
  readonly audience: 'everyone' | AgeBand | LocationAddress;
  readonly reshare: {
    readonly originalId: Id;
    /** Somebody else's text, which can't be changed; null for an own one. */
    readonly shown: string | null;
  } | null;
}

export const EMPTY_CARD: CardDraft = {
  kind: 'post',
  title: NO_TEXT,
  media: NO_MEDIA,
  options: [],
  tags: [],
  typedTag: '',
  ownRating: { on: false, value: null },
  audience: 'everyone',
  reshare: null,
};

/** Every poll ends with it, so nobody needs to type it. */
const ANY_OTHER = 'Any other';

export function isOption(text: string): boolean {
  return text.trim() !== '' && text.toLowerCase() !== ANY_OTHER.toLowerCase();
}

/** What the server would say against the options. */
export function refusalOfLines({ kind, options }: CardDraft): Words | undefined {
  return kind === 'poll' && options.some(option => option.trim().length > LONGEST.line) ? TOO_LONG : undefined;
}

interface Destination {
  /** Empty without a zone. */
  zoneId: Id;
  /** Tags of the zone and marks of its audience, chosen for this attempt alone. */
  tags: readonly string[];
}

export interface SentCard {
  kind: CardMethod;
  card: StoryCreateRequest | ShowcaseCreateRequest;
}

/** The draft as the server takes it, with the kind that its address names. */
export function createRequest(
  draft: CardDraft,
  { zoneId, tags }: Destination,
  language: Language,
): { kind: 'post' | 'poll' | 'review'; card: StoryCreateRequest } {
  const { title, media, audience, reshare } = draft;
  const common: StoryCreateRequest = {
    title: toBase64(sentTitle({ ...title, text: title.text.trim() })),
    target_method: audience === 'everyone' ? 'everyone' : 'min' in audience ? 'age_range' : 'location',
    attachments: attachmentsOf(media, 'card').map(withoutBlanks),
    description: '',
    hashtags: allTags(draft.tags, tags).map(tag => ({ hashtag: toBase64(tag), language })),
    ...(reshare ? { original_story_id: reshare.originalId } : {}),
    ...(zoneId ? { zone_id: zoneId } : {}),
    target_values: audience === 'everyone' ? '' : audience,
  };
  switch (draft.kind) {
    case 'post':
      return { kind: 'post', card: common };
    case 'ask':
      return { kind: 'poll', card: { ...common, options: [], type: 'recommend' } };
    case 'poll': {
      const options = unique([...draft.options.filter(isOption), ANY_OTHER]).map(toBase64);
      return { kind: 'poll', card: { ...common, options, type: 'poll' } };
    }
    case 'rate': {
      const { on, value } = draft.ownRating;
      return on && value
        ? {
            kind: 'review',
            card: { ...common, type: 'give_feedback', percentage: value, review_description: '' },
          }
        : { kind: 'review', card: { ...common, type: 'get_feedback' } };
    }
  }
}

/** A sentence that has ended needs no further full stop. */
const ENDS = /[.!?…।]\s*$/;

/** A card to share again, ready to be sent. Only who wrote the first card may change its text. */
export function reshareDraft(
  item: FeedItem,
  me: MemberProfile | null,
  { joiner, creditText }: ComposerVariant,
  nameOf: (name: string) => string,
): CardDraft {
  const { feed } = item;
  const title = convertIdToText(feed.title);
  const description = convertIdToText(feed.description);
  const between = ENDS.test(title.text) ? ' ' : joiner;
  const text = description.text ? title.text + between + description.text : title.text;
  const page = discoveriesPage(feed);
  const whole: Draft = { text: page ? `${text} ${page}` : text, picks: [...title.picks, ...description.picks] };
  const author = feed.originally_posted_user ?? feed.user;
  const isMine = author.id === me?.id;
  return {
    kind: kindOf(feed),
    title: whole,
    media: feed.attachments.reduce<PickedMedia>((media, { attachment_type: type, url, name }) => {
      const sent: SentAttachment = { type, url, name: type === 'file' ? name : `name_${type}` };
      return withPicked(media, type === 'image' ? [...media.images, sent] : [sent]);
    }, NO_MEDIA),
    options: feed.poll_type === 'poll' ? (feed.options ?? []).slice(0, -1).map(option => option.name) : [],
    tags: tagsOf(item),
    typedTag: '',
    ownRating: {
      on: feed.review_type === 'give_feedback',
      value: feed.responses?.find(response => response.user.id === me?.id)?.percentage ?? null,
    },
    audience: audienceOf(feed),
    reshare: {
      originalId: originalOf(feed),
      shown: isMine ? null : `${creditText}${nameOf(author.name)}\n \n${whole.text}`,
    },
  };
}

export function showcaseRequest(item: FeedItem, zoneId: Id): ShowcaseCreateRequest {
  const { feed } = item;
  const tags = tagsOf(item);
  const cover = feed.cover_image?.url;
  const link = feed.link_preview?.url;
  return {
    ...(cover ? { cover_image: cover } : {}),
    description: toBase64(feed.description),
    title: toBase64(feed.title),
    target_method: 'everyone',
    // With nothing but the mark of an audience, the server says that it needs a #tag.
    hashtags: tags.length ? tags : feed.hashtags,
    ...(link ? { url: link } : {}),
    original_story_id: originalOf(feed),
    target_values: '',
    zone_id: zoneId,
  };
}

/** Whether a card on the server is the one that was sent there. */
export function isSameCard(feed: Story, { kind, card }: SentCard): boolean {
  const attachments = 'attachments' in card ? card.attachments : [];
  return (
    cardMethod(feed) === kind &&
    (feed.zone?.id ?? '') === (card.zone_id ?? '') &&
    (feed.original_story_id ?? '') === (card.original_story_id ?? '') &&
    isSameText(feed.title, feed.attachments, { text: fromBase64(card.title) ?? '', attachments })
  );
}

/** However often a card is shared, the new one points to the first. */
export const originalOf = (feed: Story): Id => feed.original_story_id ?? feed.id;

/** Shared again, a card leaves its discoveries behind. Here its readers find them. */
function discoveriesPage({ results }: Story): string | undefined {
  return results?.[0]?.feed.link.split('#')[0];
}

/** What the card is about. Where the mark of an audience stands in the place of its #tags, these stand beside it. */
function tagsOf({ feed, user }: FeedItem): string[] {
  return feed.hashtags.some(isAudienceMark) ? [...user.common_tags, ...user.uncommon_tags] : feed.hashtags;
}

function kindOf(feed: Story): ComposedKind {
  const method = cardMethod(feed);
  return method === 'rate' || method === 'poll' || method === 'ask' ? method : 'post';
}

function audienceOf({ target_method, target_values }: Story): CardDraft['audience'] {
  const isRecord = typeof target_values === 'object' && target_values !== null;
  return isRecord && (target_method === 'age_range' || target_method === 'location') ? target_values : 'everyone';
}

/** An audience that was typed like a #tag holds until the member chooses another. */
function allTags(own: readonly string[], chosen: readonly string[]): string[] {
  return unique([...(chosen.some(isAudienceMark) ? own.filter(tag => !isAudienceMark(tag)) : own), ...chosen]);
}

function withoutBlanks(attachment: SentAttachment): SentAttachment {
  return attachment.type === 'file' ? { ...attachment, name: attachment.name.replaceAll(' ', '') } : attachment;
}

function unique(texts: readonly string[]): string[] {
  return [...new Set(texts)];
}
