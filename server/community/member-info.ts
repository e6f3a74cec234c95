/*
 * Builds the record that one identity gets to see of another. memberInfo reads the identity and
 * its member as one row, refuses members who have left or are suspended, and then lays a card over
 * the common fields, from cardOfMask or cardOfMember. The card is spread last, so its values
 * replace the defaults set before it.
 */
import type { MembershipField } from '../../src/records/settings.ts';
import type { MemberInfo, OthersProfile } from '../../src/records/members.ts';
import { getYears } from '../../src/text/times.ts';
import type { Database } from '../data/database.ts';
import { hasLeft, isSuspended, Refusal } from '../http/refusal.ts';
import { imageOf } from './addresses.ts';
import { People, shownFields } from './people.ts';
import { followedTags, tagsOf } from './profile.ts';
import { utcTime } from './times.ts';
import { idFor } from './viewer.ts';
import type { Viewer } from './viewer.ts';

type Attribute = `attribute_${1 | 2 | 3 | 4 | 5 | 6 | 7}`;

type InfoRow = Record<Attribute, string> & {
  id: number;
  public_id: string;
  name: string;
  image: string | null;
  designation: string;
  mobile_number: string;
  status: 'active' | 'suspended' | 'deleted';
  created_at: number;
  dob: string;
  display_location: string;
  country: string;
};

/** An identity as other members see it: a mask shows little, a member what the fields of the role allow. */
export function memberInfo(db: Database, viewer: Viewer, identityId: number): MemberInfo {
  // Both tables have an id, and a row has room for one value per name, so the order of the two
  // stars matters. The id must belong to an existing identity: a missing row isn't handled here.
  const row = db.one<InfoRow>(
    'SELECT members.*, identities.* FROM identities JOIN members ON members.id = member_id WHERE identities.id = ?',
    [identityId],
  )!;
  // The sign of the id tells the two kinds apart: -17 would be a mask, 17 a member. Every choice
  // below hangs on it.
  const masked = identityId < 0;
  // That its owner has left or was suspended would tell whose mask it is.
  if (!masked && row.status === 'deleted') throw new Refusal(hasLeft, 403);
  if (!masked && row.status === 'suspended') throw new Refusal(isSuspended, 403);
  // This country is used for masks only. A member's starts blank and is filled by cardOfMember if
  // the location may be shown.
  const { gender, country, membership_role } = new People(db, viewer).factsOf(identityId);
  const tags = masked ? [] : followedTags(db, viewer, identityId);
  // Looks in one direction and for the identity in use: whether the viewer has blocked this one,
  // not the reverse.
  const blocked = db.value('SELECT 1 FROM blocks WHERE identity_id = ? AND blocked_id = ?', [
    viewer.identityId,
    identityId,
  ]);
  return {
    profile: {
      id: idFor(viewer, row),
      user_mode: masked ? 'AVATAR' : 'NORMAL',
      name: row.name,
      profile_image: imageOf(viewer, row.image),
      gender,
      country: masked ? country : '',
      membership_role,
      ...(masked ? cardOfMask(row) : cardOfMember(db, row)),
    },
    context: { blocked: blocked === 1 },
    work_tags: tagsOf(tags, 'WORK'),
    life_tags: tagsOf(tags, 'LIFE'),
  };
}

/**
 * Spreading an empty string adds nothing, so an empty attribute is left out of the record instead
 * of being sent blank.
 */
function cardOfMask({ attribute_1, attribute_2 }: InfoRow): Partial<OthersProfile> {
  return { ...(attribute_1 && { attribute_1 }), ...(attribute_2 && { attribute_2 }) };
}

function cardOfMember(db: Database, row: InfoRow): Partial<OthersProfile> {
  // One entry per key that shownFields may return, each holding what that key reveals. If only
  // attribute_1 is shown, the record carries attribute_2; location brings two values at once.
  const values: Partial<Record<MembershipField['key'], Partial<OthersProfile>>> = {
    age: { age: getYears(row.dob) },
    location: { display_location: row.display_location, country: row.country },
    designation: { designation: row.designation },
    mobile: { mobile_number: row.mobile_number || 'None' },
    // These two names are crossed wherever fields meet records.
    attribute_1: { attribute_2: row.attribute_2 },
    attribute_2: { attribute_1: row.attribute_1 },
    attribute_3: { attribute_3: row.attribute_3 },
    attribute_4: { attribute_4: row.attribute_4 },
    attribute_5: { attribute_5: row.attribute_5 },
    attribute_6: { attribute_6: row.attribute_6 },
    attribute_7: { attribute_7: row.attribute_7 },
  };
  // Object.assign skips undefined, so a key without an entry above does no harm. With no keys at
  // all, member_since alone remains.
  const shown = [...shownFields(db, row.id)].map(key => values[key]);
  return Object.assign({ member_since: utcTime(row.created_at) }, ...shown);
}
