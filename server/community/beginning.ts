import type { LabelsConfig, MembershipField, ServerConfig } from '../../src/records/settings.ts';
import type { Database } from '../data/database.ts';
import { readSetting, writeSetting } from './settings.ts';
import type { KeptText } from './settings.ts';

const config: ServerConfig = {
  languages: ['english', 'hindi'],
  // Without it, profiles leave out the company, which the card asks for.
  show_extra_fields: 1,
  // Asks new members for their role as soon as there are several.
  multiple_memberships_enabled: 1,
};

type Field = MembershipField<KeptText>;

const field = (key: Field['key'], label: KeptText, more: Partial<Field> = {}): Field => ({
  key,
  label,
  input_type: 'input',
  mandatory: 0,
  visible: 1,
  ...more,
});

const labels: LabelsConfig<KeptText> = {
  roles: [{ value: 'member', label: { english: 'Member', hindi: 'सदस्य' } }],
  fields: {
    member: [
      field('name', { english: 'Name', hindi: 'नाम' }, { mandatory: 1 }),
      field('location', { english: 'Location', hindi: 'लोकेशन' }, { input_type: 'popup' }),
      field('designation', { english: 'Position', hindi: 'पद' }),
      field('attribute_1', { english: 'Company', hindi: 'कंपनी' }),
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
