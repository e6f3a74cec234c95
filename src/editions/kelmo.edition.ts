/*
 * Spreads the shared settings first and its own after them, so that the poll colour here replaces
 * the common one.
 */
import type { EditionConfig } from './edition-config';
import { common } from './common.ts';

export const AppConfig: EditionConfig = {
  ...common,
  appName: 'Kelmo',
  appId: 'org.example.kelmo',
  accent: { light: '#2A7340', dark: '#6FC487' },
  pollOptionBgColor: 'rgba(62,170,98, 0.5)',
  logoWidth: 50,
  membershipOnPicture: true,
  aboutLabel: 'kelmo_content',
  welcomeNote: { prefix: 'kelmo_', icon: 'kelmo_icon' },
};
