/*
 * Writes the settings of the demo community: its switches, the profile fields of three roles and a
 * picture for invitations. Each profile field is built from a key, two labels and a few flags, and
 * its kind of input comes from a table, so that a key has the same input in every role. All of
 * this is put together when the module loads; the database is touched only when the seeding
 * function at the end is called.
 */
import type { LabelsConfig, MembershipField, ServerConfig } from '../../src/records/settings.ts';
import { writeSetting } from '../community/settings.ts';
import type { KeptText } from '../community/settings.ts';
import type { Seed } from './seed.ts';

const config: ServerConfig = {
  languages: ['english', 'hindi'],
  mobile_number_validation: 1,
  multiple_memberships_enabled: 1,
  show_extra_fields: 1,
  welcome_note: 1,
};

type Key = MembershipField['key'];

/**
 * A record over the whole `Key` type, so that a key added to that type doesn't compile until it
 * has an input here.
 */
const inputs: Record<Key, MembershipField['input_type']> = {
  name: 'input',
  gender: 'ion-select',
  age: 'datetime',
  location: 'popup',
  designation: 'input',
  mobile: 'phone',
  attribute_1: 'input',
  attribute_2: 'year',
  attribute_3: 'input',
  attribute_4: 'input',
  attribute_5: 'input',
  attribute_6: 'input',
  attribute_7: 'input',
};

function field(
  key: Key,
  english: string,
  hindi: string,
  how: { mandatory?: boolean; hidden?: boolean } = {},
): MembershipField<KeptText> {
  // Without flags a field is optional and visible. A hidden one explains itself with its English
  // label in lower case: `Date of birth` gives “Your date of birth stays private.” The Hindi
  // sentence names no field, so it fits them all.
  return {
    key,
    label: { english, hindi },
    input_type: inputs[key],
    mandatory: how.mandatory ? 1 : 0,
    visible: how.hidden ? 0 : 1,
    mandatory_message: '',
    optional_message: how.hidden
      ? { english: `Your ${english.toLowerCase()} stays private.`, hindi: 'यह दूसरे सदस्यों को नहीं दिखता।' }
      : '',
  };
}

/** A name and a place are enough to begin with. */
const first = [
  field('name', 'Name', 'नाम', { mandatory: true }),
  field('location', 'Location', 'लोकेशन', { mandatory: true }),
];

/**
 * The `value` of each role is also the name of its list under `fields`. A key can mean something
 * else in each role: `attribute_1` is the company of alumni, the department of professors and the
 * office of staff. The mobile number is hidden for alumni alone.
 */
const labels: LabelsConfig<KeptText> = {
  roles: [
    { value: 'alumni', label: { english: 'Alumni', hindi: 'पूर्व छात्र' }, option: '' },
    { value: 'professor', label: { english: 'Professor', hindi: 'प्रोफ़ेसर' }, option: '' },
    { value: 'staff', label: { english: 'Staff', hindi: 'स्टाफ़' }, option: '' },
  ],
  fields: {
    alumni: [
      ...first,
      field('designation', 'Designation', 'पद'),
      field('attribute_1', 'Company', 'कंपनी'),
      field('attribute_2', 'Year of passing', 'पास होने का साल'),
      field('gender', 'Gender', 'लिंग'),
      field('age', 'Date of birth', 'जन्मतिथि', { hidden: true }),
      field('mobile', 'Mobile number', 'मोबाइल नंबर', { hidden: true }),
      field('attribute_3', 'Hobbies', 'शौक'),
    ],
    professor: [
      ...first,
      field('designation', 'Position', 'पद'),
      field('attribute_1', 'Department', 'विभाग'),
      field('attribute_2', 'Teaching since', 'कब से पढ़ाते हैं'),
      field('gender', 'Gender', 'लिंग'),
      field('attribute_4', 'Subjects', 'विषय'),
      field('attribute_5', 'Office hours', 'मिलने का समय'),
      field('mobile', 'Mobile number', 'मोबाइल नंबर'),
    ],
    staff: [
      ...first,
      field('designation', 'Work', 'काम'),
      field('attribute_1', 'Office', 'दफ़्तर'),
      field('age', 'Date of birth', 'जन्मतिथि', { hidden: true }),
      field('attribute_6', 'Languages', 'भाषाएँ'),
      field('attribute_7', 'Extension', 'एक्सटेंशन नंबर', { hidden: true }),
      field('mobile', 'Mobile number', 'मोबाइल नंबर'),
    ],
  },
};

export function seedSettings({ db }: Seed): void {
  writeSetting(db, 'config', config);
  writeSetting(db, 'labels', labels);
  writeSetting(db, 'invite_picture', '/demo/scene-lamps.svg');
}
