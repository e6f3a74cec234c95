/** In what the composers of the pages differ. */
export interface ComposerVariant {
  labels: 'TIMELINE' | 'ZONETIMELINE';
  /** Nobody can write before their own profile is known. */
  needsMe: boolean;
  /** What the event log calls a post. */
  postEvent: 'discussion' | 'discuss';
  /** Asks for the zone even if the member has none to choose from. */
  alwaysAsks: boolean;
  /** Stands between title and description of a card that is shared again. */
  joiner: string;
  /** Stands before the first author's name. */
  creditText: string;
  /** Which card counts the sharing of a showcase. */
  countsShareOf: 'original' | 'tapped';
}

export const HOME_COMPOSER: ComposerVariant = {
  labels: 'TIMELINE',
  needsMe: false,
  postEvent: 'discussion',
  alwaysAsks: false,
  joiner: '. ',
  creditText: 'Originally posted by @',
  countsShareOf: 'original',
};

export const ZONE_COMPOSER: ComposerVariant = {
  labels: 'ZONETIMELINE',
  needsMe: true,
  postEvent: 'discuss',
  alwaysAsks: true,
  joiner: ' ',
  creditText: 'Original posted by @',
  countsShareOf: 'tapped',
};
