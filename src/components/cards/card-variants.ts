import type { CardLabel } from './card-labels';

/**
 * In what the pages that list cards differ. Blocks ask this table and never which page they stand on. What a page works out
 * itself stands in `CardPage`.
 */
export interface CardVariant {
  /** The section of labels. */
  labels: 'TIMELINE' | 'ZONETIMELINE' | 'YOURPROFILE' | 'PROFILEUSER';

  // List
  /** The list comes page by page, or whole. */
  paged: boolean;
  /** What shows while a first page is on its way. */
  loader: 'overlay' | 'list';
  /** Which cards follow what others do to them. */
  live: 'every-card' | 'first-page';
  firstPageFails: 'alert' | 'oops' | 'toast';
  nextPageFails: 'alert' | 'oops' | 'nothing';
  /** Said by a list without cards; the zone page has a card of its own for that. */
  noCards: CardLabel | '';
  /** Said once a further page came empty. */
  emptyNextPage: CardLabel | '';
  /** Cards that the member removed or reported disappear. */
  readsHidden: boolean;
  /** From this scroll position on there is a way back to the top; null: never. */
  scrollTopAbove: number | null;

  // Card
  layout: 'feed' | 'profile';
  /** The link preview stands before the attachments. */
  previewFirst: boolean;
  top: 'zone' | 'pin';
  /** A zone that is no more is named as such, or its page opens and says so. */
  deletedZone: 'alert' | 'open';
  /** The kind colours the card and its badge. */
  colouredKind: boolean;
  /** The author's picture and name open the profile; the name is capitalised and never empty. */
  authorOpens: boolean;
  /** What stands for a missing place. */
  noLocation: '- - -' | '';
  /** A missing place brings a second menu button with it. */
  secondMenu: boolean;
  showcase: 'body' | 'cover' | 'preview';
  /** Lines of a showcase's text where its preview shows. */
  showcaseLines: number;
  /** The author of a showcase may delete it from its menu. */
  deletesShowcase: boolean;
  /** Founders and leaders of the card's zone may pin it from here. */
  canPin: boolean;
  discover: 'body' | 'counted-body' | 'none';
  /** Discoveries can be opened, shared and continued. */
  discoverTaps: boolean;
  /** Discoveries carry a share icon. */
  discoverShares: boolean;
  mentions: 'open-profile' | 'coloured' | 'by-acquaintance';
  /** Long titles are smaller than others, but not lighter. */
  boldLongTitles: boolean;
  /** "See more" stands under descriptions longer than this. */
  seeMoreAbove: number;
  videoBar: boolean;

  // Votes and ratings
  votingLine: 'polls' | 'polls-and-questions' | 'none';
  voteAbove: boolean;
  /** What a tap on an answered question says: a fixed refusal, or who wrote the option. */
  answeredQuestion: 'refuse' | 'quote';
  /** Vote and rating dialogs close by a tap outside. */
  dialogsClose: boolean;
  canRate: boolean;
  /** The number of ratings has its word also when it is 0. */
  namesNoVotes: boolean;
  rateFirst: CardLabel;

  // Below the body
  myPictureOpens: boolean;
  /** The send button pulses after the slider moved. */
  sendPulses: boolean;
  /** Stands before the number of further topics. */
  moreTopics: '+' | '+ ';
  /** Own cards say behind their topics what these are. */
  myTopicsEnd: boolean;
  /** On rating cards only after the own rating, never on discoveries; or on every kind. */
  latestComments: 'answered' | 'every-kind';
  /** Height of the latest comments. */
  commentsWindow: number;
  /** After these actions lists that appear again read themselves afresh. */
  marks: readonly CardAction[];
}

export type CardAction = 'like' | 'dislike' | 'undo' | 'vote' | 'rating' | 'response' | 'comment';

export const HOME_CARDS: CardVariant = {
  labels: 'TIMELINE',

  paged: true,
  loader: 'overlay',
  live: 'every-card',
  firstPageFails: 'alert',
  nextPageFails: 'alert',
  noCards: 'no_cards_in_your_feed',
  emptyNextPage: 'follow_more_tags',
  readsHidden: true,
  scrollTopAbove: 150,

  layout: 'feed',
  previewFirst: false,
  top: 'zone',
  deletedZone: 'alert',
  colouredKind: false,
  authorOpens: true,
  noLocation: '- - -',
  secondMenu: true,
  showcase: 'body',
  showcaseLines: 3,
  deletesShowcase: false,
  canPin: false,
  discover: 'body',
  discoverTaps: true,
  discoverShares: true,
  mentions: 'open-profile',
  boldLongTitles: false,
  seeMoreAbove: 130,
  videoBar: true,

  votingLine: 'polls',
  voteAbove: true,
  answeredQuestion: 'refuse',
  dialogsClose: false,
  canRate: true,
  namesNoVotes: true,
  rateFirst: 'rate_to_see_results',

  myPictureOpens: true,
  sendPulses: true,
  moreTopics: '+',
  myTopicsEnd: true,
  latestComments: 'answered',
  commentsWindow: 60,
  marks: ['like', 'dislike'],
};

export const ZONE_CARDS: CardVariant = {
  ...HOME_CARDS,
  labels: 'ZONETIMELINE',
  loader: 'list',
  live: 'first-page',
  nextPageFails: 'nothing',
  noCards: '',
  scrollTopAbove: 1,
  top: 'pin',
  secondMenu: false,
  showcase: 'cover',
  deletesShowcase: true,
  canPin: true,
  discover: 'counted-body',
  discoverShares: false,
  mentions: 'coloured',
  dialogsClose: true,
  rateFirst: 'please_provide_rating',
  myPictureOpens: false,
  myTopicsEnd: false,
  commentsWindow: 50,
  marks: ['like', 'dislike', 'undo', 'vote', 'rating', 'response', 'comment'],
};

export const OWN_PROFILE_CARDS: CardVariant = {
  ...HOME_CARDS,
  labels: 'YOURPROFILE',
  loader: 'list',
  nextPageFails: 'nothing',
  emptyNextPage: '',
  readsHidden: false,
  scrollTopAbove: 1,
  layout: 'profile',
  deletedZone: 'open',
  authorOpens: false,
  noLocation: '',
  secondMenu: false,
  showcase: 'preview',
  showcaseLines: 5,
  discoverTaps: false,
  mentions: 'by-acquaintance',
  boldLongTitles: true,
  seeMoreAbove: 140,
  videoBar: false,
  votingLine: 'none',
  voteAbove: false,
  answeredQuestion: 'quote',
  dialogsClose: true,
  canRate: false,
  namesNoVotes: false,
  myPictureOpens: false,
  sendPulses: false,
  myTopicsEnd: false,
  latestComments: 'every-kind',
  commentsWindow: 50,
  marks: ['response', 'comment'],
};

export const MEMBER_CARDS: CardVariant = {
  ...OWN_PROFILE_CARDS,
  labels: 'PROFILEUSER',
  firstPageFails: 'oops',
  nextPageFails: 'oops',
  previewFirst: true,
  colouredKind: true,
  showcaseLines: 3,
  boldLongTitles: false,
  votingLine: 'polls-and-questions',
};

export const RELATED_CARDS: CardVariant = {
  ...HOME_CARDS,
  paged: false,
  loader: 'list',
  firstPageFails: 'toast',
  nextPageFails: 'nothing',
  noCards: '',
  emptyNextPage: '',
  scrollTopAbove: null,
  deletedZone: 'open',
  discover: 'none',
  mentions: 'by-acquaintance',
  boldLongTitles: true,
  sendPulses: false,
  moreTopics: '+ ',
  myTopicsEnd: false,
  marks: ['like', 'dislike', 'response'],
};
