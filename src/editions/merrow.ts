/*
 * Replaces only the name and the accent of the local settings.
 */
import type { EditionConfig } from './edition-config';
import { localSettings } from './local-settings.ts';

export const AppConfig: EditionConfig = {
  ...localSettings,
  appName: 'Merrow',
  accent: { light: '#00758A', dark: '#49BACD' },
};
