/*
 * Puts its name, accent and poll colour over the local settings spread before them.
 */
import type { EditionConfig } from './edition-config';
import { localSettings } from './local-settings.ts';

export const AppConfig: EditionConfig = {
  ...localSettings,
  appName: 'Pell',
  accent: { light: '#8A3A78', dark: '#DE9BCD' },
  pollOptionBgColor: 'rgba(196,98,174, 0.5)',
};
