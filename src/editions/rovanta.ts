/*
 * Keeps the local settings apart from the name and the two colour entries below.
 */
import type { EditionConfig } from './edition-config';
import { localSettings } from './local-settings.ts';

export const AppConfig: EditionConfig = {
  ...localSettings,
  appName: 'Rovanta',
  accent: { light: '#9C4A12', dark: '#EBA36B' },
  pollOptionBgColor: 'rgba(222,130,62, 0.5)',
};
