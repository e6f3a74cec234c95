/*
 * Lays the app name over the local settings, which supply everything else.
 */
import type { EditionConfig } from './edition-config';
import { localSettings } from './local-settings';

/**
 * The spread comes first, so an `appName` among the local settings gives way to this one.
 */
export const AppConfig: EditionConfig = {
  ...localSettings,
  appName: 'Pell',
};
