/*
 * Pins down the rules for the membership card that field-rules.ts computes: whose role counts,
 * which rows appear, what they start with, when the card is complete and which note a row shows.
 * The rules are pure functions over plain records, so nothing is mocked. The cases build their
 * rows with one helper and change only the property under test.
 */
import { describe, expect, it } from 'vitest';
import type { LabelsConfig, MembershipField } from '../../records/settings';
import {
  cardFields,
  cardRole,
  fieldMessage,
  isComplete,
  isMissing,
  privacyNote,
  shownFields,
  storedEntries,
} from './field-rules';

/**
 * Mandatory and visible unless a case says otherwise, so a case that passes no changes covers the
 * strictest row.
 */
const field = (key: MembershipField['key'], changes: Partial<MembershipField> = {}): MembershipField => ({
  key,
  label: key,
  input_type: 'input',
  mandatory: 1,
  visible: 1,
  ...changes,
});

describe('whose card it is', () => {
  const labels = (...roles: string[]): LabelsConfig => ({
    roles: roles.map(value => ({ value, label: value })),
    fields: {},
  });

  // An empty stored role counts as none, like undefined. A community with one role then decides,
  // even against a choice; with several roles the choice decides, and without one the role stays
  // undefined.
  it.each([
    ['staff', labels('alumni'), 'professor', 'staff'],
    ['', labels('alumni'), undefined, 'alumni'],
    ['', labels('alumni', 'staff'), 'staff', 'staff'],
    [undefined, labels('alumni', 'staff'), undefined, undefined],
    [undefined, labels(), undefined, undefined],
  ])('stored %s', (stored, roles, chosen, role) => expect(cardRole(stored, roles, chosen)).toBe(role));
});

// Here the community's only role beats the member's own: "staff" in a community of just "alumni"
// gets the alumni rows. With several roles, an unknown or empty one gives an empty list. Each
// label carries its role, which shows whose rows came back.
it.each([
  ['staff', ['alumni'], 'alumni'],
  ['', ['alumni'], 'alumni'],
  ['staff', ['alumni', 'staff'], 'staff'],
  ['', ['alumni', 'staff'], undefined],
  ['professor', ['alumni', 'staff'], undefined],
])('tells of a member with the role "%s" in a community of %j what belongs to %s', (role, known, shown) => {
  const roles = known.map(value => ({ value, label: value }));
  const fields = Object.fromEntries(known.map(value => [value, [field('name', { label: value })]]));
  expect(shownFields(role, { roles, fields }).map(({ label }) => label)).toEqual(shown ? [shown] : []);
});

describe('the rows of a card', () => {
  // "staff" is left out on purpose: a role without rows must give an empty list, not undefined.
  const fields = { professor: [field('name'), field('attribute_1')], alumni: [field('name'), field('attribute_1')] };

  it('asks everybody but professors for their company', () => {
    expect(cardFields('alumni', fields).map(({ key }) => key)).toEqual(['name', 'attribute_1']);
    expect(cardFields('professor', fields).map(({ key }) => key)).toEqual(['name']);
    expect(cardFields('staff', fields)).toEqual([]);
  });

  it('begins with what is stored of the member, company and year crossed', () => {
    // The words "None" and "null" stand for missing values here and must come out as empty
    // entries. The gender is stored with capitals to show that it is lowered, while the other
    // texts keep theirs.
    const profile = {
      name: 'Asha',
      gender: 'Trans-Gender',
      dob: '1990-05-01T00:00:00',
      display_location: 'Goa, India',
      mobile_number: 'None',
      attribute_1: '2009',
      attribute_2: 'Studio',
      attribute_3: 'null',
    };
    const keys = ['name', 'gender', 'age', 'location', 'mobile', 'attribute_1', 'attribute_2', 'attribute_3'] as const;
    // The two attributes change places: "Studio", stored as attribute_2, fills the row
    // attribute_1, and "2009" goes the other way.
    expect(
      storedEntries(
        profile,
        keys.map(key => field(key)),
      ),
    ).toEqual({
      name: 'Asha',
      gender: 'trans-gender',
      age: '1990-05-01T00:00:00',
      location: 'Goa, India',
      mobile: '',
      attribute_1: 'Studio',
      attribute_2: '2009',
      attribute_3: '',
    });
  });

  it('is complete once every mandatory row is filled, and never without rows', () => {
    const rows = [field('name'), field('gender', { mandatory: 0 })];
    // The same empty entries are missing for the mandatory name, but not for the optional gender.
    expect([isMissing(rows[0]!, {}), isMissing(rows[1]!, {})]).toEqual([true, false]);
    expect([isComplete(rows, {}), isComplete(rows, { name: 'Asha' }), isComplete([], {})]).toEqual([
      false,
      true,
      false,
    ]);
  });
});

it('says who will see an answer', () => {
  const messages = { mandatory_message: 'Everybody sees it', optional_message: 'Stays private' };
  const open = field('name', messages);
  const hidden = field('name', { ...messages, visible: 0 });
  // A chooser greets with a message either way, picked by visibility; a field without messages
  // gives an empty text.
  expect([open, hidden, field('name')].map(fieldMessage)).toEqual(['Everybody sees it', 'Stays private', '']);
  // A field to type in has a note only when hidden, so the open one stays silent although it has
  // messages.
  expect([open, hidden, field('name', { visible: 0 })].map(privacyNote)).toEqual(['', 'Stays private', '']);
});
