import type { LabelsConfig, MembershipField, ServerConfig } from '../../src/records/settings.ts';
import type { Database } from '../data/database.ts';
import { readSetting, writeSetting } from './settings.ts';

const config: ServerConfig = {
  languages: ['english', 'hindi'],
  // Without it, profiles leave out the company, which the card asks for.
  show_extra_fields: 1,
  // Asks new members for their role as soon as there are several.
  multiple_memberships_enabled: 1,
};

const field = (key: MembershipField['key'], label: string, more: Partial<MembershipField> = {}): MembershipField => ({
  key,
  label,
  input_type: 'input',
  mandatory: 0,
  visible: 1,
  ...more,
});

const labels: LabelsConfig = {
  roles: [{ value: 'member', label: 'Member' }],
  fields: {
    member: [
      field('name', 'Name', { mandatory: 1 }),
      field('location', 'Location', { input_type: 'popup' }),
      field('designation', 'Position'),
      field('attribute_1', 'Company'),
    ],
  },
};

/** Gives a new community the settings without which nobody could join it. They stand in the table `settings`. */
export function beginCommunity(db: Database): void {
  db.transaction(() => {
    if (readSetting(db, 'config') !== undefined) return;
    writeSetting(db, 'config', config);
    writeSetting(db, 'labels', labels);
    // Attachments may also lie under this address, if the app has a file store elsewhere.
    writeSetting(db, 'file_store', '');
  });
}
