/*
 * Lays a name and colours over the local settings, which therefore have to come first.
 */
import type { EditionConfig } from './edition-config';
import { localSettings } from './local-settings.ts';

export const AppConfig: EditionConfig = {
  ...localSettings,
  appName: 'Kelmo',
  accent: { light: '#2A7340', dark: '#6FC487' },
  pollOptionBgColor: 'rgba(62,170,98, 0.5)',
};
