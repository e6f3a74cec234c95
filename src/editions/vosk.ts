/*
 * Takes the local settings and overrides the name, the accent and the poll colour.
 */
import type { EditionConfig } from './edition-config';
import { localSettings } from './local-settings.ts';

export const AppConfig: EditionConfig = {
  ...localSettings,
  appName: 'Vosk',
  accent: { light: '#3A4FA3', dark: '#9DACF0' },
  pollOptionBgColor: 'rgba(96,120,220, 0.5)',
};
