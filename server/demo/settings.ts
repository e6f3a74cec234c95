import type { LabelsConfig, MembershipField, ServerConfig } from '../../src/records/settings.ts';
import { writeSetting } from '../community/settings.ts';
import type { Seed } from './seed.ts';

const config: ServerConfig = {
  languages: ['english', 'hindi'],
  mobile_number_validation: 1,
  multiple_memberships_enabled: 1,
  show_extra_fields: 1,
  welcome_note: 1,
};

type Key = MembershipField['key'];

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

function field(key: Key, label: string, how: { mandatory?: boolean; hidden?: boolean } = {}): MembershipField {
  return {
    key,
    label,
    input_type: inputs[key],
    mandatory: how.mandatory ? 1 : 0,
    visible: how.hidden ? 0 : 1,
    mandatory_message: '',
    optional_message: how.hidden ? `Your ${label.toLowerCase()} stays private.` : '',
  };
}

/** A name and a place are enough to begin with. */
const first = [field('name', 'Name', { mandatory: true }), field('location', 'Location', { mandatory: true })];

const labels: LabelsConfig = {
  roles: [
    { value: 'alumni', label: 'Alumni', option: '' },
    { value: 'professor', label: 'Professor', option: '' },
    { value: 'staff', label: 'Staff', option: '' },
  ],
  fields: {
    alumni: [
      ...first,
      field('designation', 'Designation'),
      field('attribute_1', 'Company'),
      field('attribute_2', 'Year of passing'),
      field('gender', 'Gender'),
      field('age', 'Date of birth', { hidden: true }),
      field('mobile', 'Mobile number', { hidden: true }),
      field('attribute_3', 'Hobbies'),
    ],
    professor: [
      ...first,
      field('designation', 'Position'),
      field('attribute_1', 'Department'),
      field('attribute_2', 'Teaching since'),
      field('gender', 'Gender'),
      field('attribute_4', 'Subjects'),
      field('attribute_5', 'Office hours'),
      field('mobile', 'Mobile number'),
    ],
    staff: [
      ...first,
      field('designation', 'Work'),
      field('attribute_1', 'Office'),
      field('age', 'Date of birth', { hidden: true }),
      field('attribute_6', 'Languages'),
      field('attribute_7', 'Extension', { hidden: true }),
      field('mobile', 'Mobile number'),
    ],
  },
};

export function seedSettings({ db }: Seed): void {
  writeSetting(db, 'config', config);
  writeSetting(db, 'labels', labels);
  writeSetting(db, 'invite_picture', '/demo/scene-lamps.svg');
}
