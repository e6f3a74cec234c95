/*
 * Runs memberLines on one member's record as others see it, as the member does, and behind a mask.
 * Rows of the table name just what differs; the defaults are a plain member whose role shows every
 * field in ALL, seen by somebody else. Caption and text are joined before comparing, so a line
 * without a caption counts as its text alone.
 */
import { expect, it } from 'vitest';
import type { MemberProfile } from '../../records/members';
import type { MembershipField } from '../../records/settings';
import { memberLines } from './member-lines';

/**
 * The first two attributes come out crosswise: the field attribute_1 is expected to show 'Tamarind
 * House', which the record keeps under attribute_2.
 */
const ravi = {
  user_mode: 'NORMAL',
  age: 41,
  display_location: 'Jayanagar, Bengaluru ...',
  country: 'India',
  mobile_number: '+91-9876543210',
  designation: 'Chef',
  attribute_1: '2007',
  attribute_2: 'Tamarind House',
  attribute_3: 'null',
  attribute_4: 'Ships',
} as MemberProfile;
const mask = { ...ravi, user_mode: 'AVATAR' } as MemberProfile;

const ALL = ['gender', 'age', 'location', 'mobile', 'designation', 'attribute_1', 'attribute_2', 'attribute_4'];
/**
 * fields([]) gives all eight fields with visible 0, while an empty array means no fields at all.
 * On one's own card the first still yields captioned lines, the second none, because these need a
 * field for their label.
 */
const fields = (visible = ALL, keys = ALL) =>
  keys.map(key => ({ key, label: `my ${key}`, visible: visible.includes(key) ? 1 : 0 }) as MembershipField);

const PERSON = 'Male,\u00a041';
const PLACE = 'Jayanagar, Bengaluru ...';
const WORK = [
  'my designation: Chef',
  'my attribute_1: Tamarind House',
  'my attribute_2: 2007',
  'my attribute_4: Ships',
];

it.each<{
  who: string;
  member?: MemberProfile;
  role?: MembershipField[];
  own?: boolean;
  extra?: boolean;
  lines: string[];
}>([
  { who: 'everybody whose role shows all', lines: [PERSON, PLACE, '+91-9876543210', ...WORK] },
  { who: 'oneself, whatever others see', role: fields([]), own: true, lines: [PERSON, PLACE, ...WORK] },
  { who: 'oneself before the role is known', role: [], own: true, lines: [PERSON, PLACE] },
  { who: 'a role that shows two things', role: fields(['age', 'attribute_2']), lines: ['41', 'my attribute_2: 2007'] },
  { who: 'somebody of an unknown role', role: [], lines: [] },
  { who: 'a community without extra fields', extra: false, lines: [PERSON, PLACE, '+91-9876543210', WORK[0]] },
  { who: 'a mask', member: mask, lines: ['Male', 'India', WORK[1], WORK[2]] },
  { who: 'the own mask', member: mask, own: true, lines: ['Male', 'India', WORK[1], WORK[2]] },
  { who: 'somebody without a number', member: { ...ravi, mobile_number: 'None' }, role: fields(['mobile']), lines: [] },
])('the card of $who says $lines', ({ member = ravi, role = fields(), own = false, extra = true, lines }) => {
  const shown = memberLines(member, role, { isOwn: own, showsExtraFields: extra, gender: 'Male' });
  expect(shown.map(({ caption, text }) => (caption ? `${caption}: ${text}` : text))).toEqual(lines);
});
