import type { Flag, Id, ImageRef, UtcTime } from './common.ts';
import type { TagCount } from './hashtags.ts';

/**
 * A member inside other records. The optional fields come only in some lists.
 * Under a mask, name and picture are already those to show.
 */
export interface MemberSummary {
  id: Id;
  /** May be empty. */
  name: string;
  profile_image: ImageRef;
  display_location?: string;
  /** On comments and replies: written under the mask. */
  avatar_toggle?: Flag;
  avatar_name?: string;
  gender?: string;
  age?: number;
  city?: string;
  country?: string;
  designation?: string;
  /** The employer. */
  attribute_2?: string;
  /** Selects the fields that are shown of this member. */
  membership_role?: string;
  /** Only where members are invited by e-mail. */
  email?: string;
  user_mode?: 'NORMAL' | 'AVATAR';
  /** CSS colour of a sender in a zone chat. */
  color?: string;
  /** The text "None" while the member is active. */
  deleted_at?: string;
}

/** Who was found; all lists page together. */
export interface PeopleSearchResult {
  /** Who matches anywhere. */
  users: MemberSummary[];
  /** Who matches in this one respect. A search for two texts has none of these lists. */
  name: MemberSummary[];
  company_name: MemberSummary[];
  designation: MemberSummary[];
  location: MemberSummary[];
  /** Of `users`, over all pages; not told of members to invite into a zone. */
  user_count?: number;
}

/** The own record, of the identity that is in use. */
export interface MemberProfile {
  id: Id;
  user_mode: 'NORMAL' | 'AVATAR';
  name: string;
  profile_image: ImageRef;
  /** "female", "male", "other", "third_gender", in older records "Trans-Gender", or empty. */
  gender: string;
  country: string;
  /** Empty until the membership card is filled in. */
  membership_role: string;
  member_since: UtcTime;
  /** Empty without a date of birth. */
  age: number | string;
  display_location: string;
  designation: string;
  /** "+91-9876543210", or the text "None". */
  mobile_number: string;
  /** A year. */
  attribute_1: string;
  /** A company. */
  attribute_2: string;
  attribute_3: string;
  attribute_4: string;
  attribute_5: string;
  attribute_6: string;
  attribute_7: string;

  // Nobody but the member gets what follows.
  email: string;
  /** `1990-05-01T00:00:00`, a date without a zone; empty when unknown. */
  dob: string;
  /** "25-34" */
  age_range: string;
  city: string;
  /** Shown nowhere, as the next. */
  zip_code: string;
  income: string;
  /** The member has switched the mask on. */
  avatar_toggle: Flag;
  /** The mask's name and picture, whichever identity is in use. */
  avatar_name: string;
  avatar_image: ImageRef;
  /** Followed tags; one that belongs to both categories stands in both lists. */
  work_tags: TagCount[];
  life_tags: TagCount[];
  /** Alert tags. */
  hashtags: string[];
  /** Interest tags. */
  category_hashtags: string[];
  count_following_tags: number;
  /** Per cent. */
  growth_network: number;
  profile_views: number;
  new_notification_count: number;
  unread_messages_count: number;
  /** Missing until the member first saves it. */
  notification_config?: { all_cards_in_my_feed: Flag; my_cards_only: Flag };
  /** Only a complete profile that isn't new goes straight to the tabs. */
  is_profile_complete: Flag;
  is_first_time: Flag;
  is_grow_ur_network_popup_on: Flag;
  /** "FULL" may invite into public zones. */
  access_control: string;
  user_websocket_channel: string;
  master_invite_code: string;
  master_invite_attachment: ImageRef;
}

/** Another member's record; the optional fields come only if the member's role shows them. */
export type OthersProfile = Pick<
  MemberProfile,
  'id' | 'user_mode' | 'name' | 'profile_image' | 'gender' | 'country' | 'membership_role'
> &
  Partial<
    Pick<
      MemberProfile,
      | 'member_since'
      | 'age'
      | 'display_location'
      | 'designation'
      | 'mobile_number'
      | 'attribute_1'
      | 'attribute_2'
      | 'attribute_3'
      | 'attribute_4'
      | 'attribute_5'
      | 'attribute_6'
      | 'attribute_7'
    >
  >;

export interface MemberInfo {
  profile: OthersProfile;
  /** Blocked by the identity in use. */
  context: { blocked: boolean };
  /** Only tags that the viewer follows too. */
  work_tags: TagCount[];
  life_tags: TagCount[];
}

export interface LocationAddress {
  country: string | null;
  state: string | null;
  city: string | null;
  sublocality: string | null;
  /** What the member typed. */
  name: string | null;
  /** The geocoder's answer as it came. */
  components: object;
}

export interface PlaceSuggestion {
  description: string;
  place_id: string;
}
