/** In what the pages with a member's profile differ. */
export interface ProfileVariant {
  /** The member's own, with everything on it and to be edited. Others see what the fields of the member's role allow. */
  isOwn: boolean;
  /** The label that stands for the name of a mask without one. */
  namelessMask: 'user_profile' | 'profile';
  /** Names and tags are written with capitals. */
  capitals: boolean;
  /** What of "+3, view all" can be tapped. */
  moreTaps: 'block' | 'chip';
  /** Followers of life tags: 1.3K, and nothing for none, or the number as it is. */
  lifeFollowers: 'short' | 'plain';
  /** What becomes of the cards when the page appears again. */
  again: 'keep-place' | 'next-page';
}

export const OTHERS_PROFILE: ProfileVariant = {
  isOwn: false,
  namelessMask: 'user_profile',
  capitals: false,
  moreTaps: 'block',
  lifeFollowers: 'short',
  again: 'keep-place',
};

export const OWN_PROFILE: ProfileVariant = { ...OTHERS_PROFILE, isOwn: true };

/** Behind the authors of cards and comments. */
export const MEMBER_PROFILE: ProfileVariant = {
  isOwn: false,
  namelessMask: 'profile',
  capitals: true,
  moreTaps: 'chip',
  lifeFollowers: 'plain',
  again: 'next-page',
};
