/*
 * Builds the record that members get of themselves, under their own identity or their mask. One
 * joined row gives most of it; the mask's name, interests, followed tags and unread counts come
 * from queries of their own. What belongs to the identity is looked up by identityId, what both
 * identities share by memberId.
 */
import type { Category } from '../../src/records/common.ts';
import type { TagCount } from '../../src/records/hashtags.ts';
import type { MemberProfile } from '../../src/records/members.ts';
import { getYears } from '../../src/text/times.ts';
import type { Database } from '../data/database.ts';
import { imageOf } from './addresses.ts';
import { hashtagColumns } from './hashtags.ts';
import type { HashtagRow } from './hashtags.ts';
import { wishesFrom } from './notifications.ts';
import { readSetting } from './settings.ts';
import { utcTime } from './times.ts';
import { countUnread } from './unread.ts';
import { idFor } from './viewer.ts';
import type { Viewer } from './viewer.ts';

interface ProfileRow {
  id: number;
  public_id: string;
  name: string;
  image: string | null;
  designation: string;
  mobile_number: string;
  attribute_1: string;
  attribute_2: string;
  attribute_3: string;
  attribute_4: string;
  attribute_5: string;
  attribute_6: string;
  attribute_7: string;
  /**
   * The member and the mask each have their own code, so this one changes with the identity in
   * use.
   */
  invite_code: string;
  email: string | null;
  new_email: string | null;
  created_at: number;
  membership_role: string;
  gender: string;
  dob: string;
  display_location: string;
  city: string;
  country: string;
  zip_code: string;
  income: string;
  access_control: string;
  avatar_toggle: 0 | 1;
  is_profile_complete: 0 | 1;
  is_first_time: 0 | 1;
  is_grow_ur_network_popup_on: 0 | 1;
  notification_config: string | null;
  profile_views: number;
  channel: string;
}

/** The own record of the identity in use. */
export function ownProfile(db: Database, viewer: Viewer): MemberProfile {
  // Both tables have an id, and a row object keeps one value for each column name, the later one.
  // So identities.* stands last: idFor needs the id of the identity, which is negative for a mask.
  const row = db.one<ProfileRow>(
    'SELECT members.*, identities.* FROM identities JOIN members ON members.id = member_id WHERE identities.id = ?',
    [viewer.identityId],
  )!;
  // Read whichever identity is in use. Somebody without a mask gets an empty name and no picture
  // of it.
  const mask = db.one<{ name: string; image: string | null }>('SELECT name, image FROM identities WHERE id = ?', [
    -viewer.memberId,
  ]);
  // Counted as well as listed: each followed tag adds 5 to growth_network up to 100, so 7 tags
  // give 35, and 20 or more give 100.
  const tags = followedTags(db, viewer);
  const interests = (kind: string) =>
    db.column<string>('SELECT name FROM interests WHERE member_id = ? AND kind = ? ORDER BY position', [
      viewer.memberId,
      kind,
    ]);
  const age = viewer.masked ? undefined : getYears(row.dob);
  const { attribute_1, attribute_2, attribute_3, attribute_4, attribute_5, attribute_6, attribute_7 } = row;
  return {
    id: idFor(viewer, row),
    user_mode: viewer.masked ? 'AVATAR' : 'NORMAL',
    name: row.name,
    profile_image: imageOf(viewer, row.image),
    gender: row.gender,
    country: row.country,
    membership_role: row.membership_role,
    member_since: utcTime(row.created_at),
    age: age ?? '',
    display_location: viewer.masked ? '' : row.display_location,
    designation: row.designation,
    mobile_number: row.mobile_number || 'None',
    attribute_1,
    attribute_2,
    attribute_3,
    attribute_4,
    attribute_5,
    attribute_6,
    attribute_7,
    email: row.new_email ?? row.email ?? '',
    dob: row.dob && `${row.dob}T00:00:00`,
    age_range: ageRange(getYears(row.dob)),
    city: row.city,
    zip_code: row.zip_code,
    income: row.income,
    avatar_toggle: row.avatar_toggle,
    avatar_name: mask?.name ?? '',
    avatar_image: imageOf(viewer, mask?.image ?? null),
    work_tags: tagsOf(tags, 'WORK'),
    life_tags: tagsOf(tags, 'LIFE'),
    hashtags: interests('alert'),
    category_hashtags: interests('interest'),
    count_following_tags: tags.length,
    growth_network: Math.min(100, 5 * tags.length),
    profile_views: row.profile_views,
    new_notification_count: db.value<number>('SELECT count(*) FROM notifications WHERE member_id = ? AND is_new = 1', [
      viewer.memberId,
    ])!,
    unread_messages_count: countUnread(db, viewer),
    notification_config: wishesFrom(row.notification_config),
    is_profile_complete: row.is_profile_complete,
    is_first_time: row.is_first_time,
    is_grow_ur_network_popup_on: row.is_grow_ur_network_popup_on,
    access_control: row.access_control,
    user_websocket_channel: row.channel,
    master_invite_code: row.invite_code,
    master_invite_attachment: imageOf(viewer, readSetting<string>(db, 'invite_picture') ?? null),
  };
}

/**
 * The tags that the viewer follows; of another member those that both follow. What that one follows under the mask would
 * tell whose mask writes about it.
 */
export function followedTags(db: Database, viewer: Viewer, other = viewer.memberId): HashtagRow[] {
  // Without `other` both ids are equal and all follows come back, masked ones too. With another
  // member, only that one's masked follows are left out; the viewer's own still count as a match.
  return db.all<HashtagRow>(
    `
    SELECT ${hashtagColumns} FROM hashtag_follows JOIN hashtags ON hashtags.id = hashtag_id
    WHERE member_id = :member AND (:other = :member
      OR hashtag_id IN (SELECT hashtag_id FROM hashtag_follows WHERE member_id = :other AND masked = 0))
    ORDER BY folded`,
    { member: viewer.memberId, masked: viewer.masked, other },
  );
}

/**
 * A tag of the category BOTH appears under WORK and under LIFE, so the two lists together can be
 * longer than count_following_tags.
 */
export function tagsOf(tags: HashtagRow[], category: Category): TagCount[] {
  return tags
    .filter(tag => tag.category === category || tag.category === 'BOTH')
    .map(({ name, followers_count, stories_count }) => ({ name, followers_count, stories_count }));
}

function ageRange(age?: number): string {
  // This has to come first. Comparisons with undefined are false, so a missing age would run
  // through to the last line and read "NaN-NaN".
  if (age === undefined) return '';
  if (age < 18) return 'under 18';
  if (age >= 65) return '65+';
  // The first range spans seven years, the later ones ten, counted from 25. At 37, twelve years
  // past 25 round down to 10, which gives 35-44; at 64 it is 55-64.
  const from = age < 25 ? 18 : Math.floor((age - 25) / 10) * 10 + 25;
  return `${from}-${from === 18 ? 24 : from + 9}`;
}
