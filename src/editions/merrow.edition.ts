/*
 * Supplies just the five settings that the type demands and `common` lacks; the shared poll colour
 * stays.
 */
import type { EditionConfig } from './edition-config';
import { common } from './common.ts';

export const AppConfig: EditionConfig = {
  ...common,
  appName: 'Merrow',
  appId: 'org.example.merrow',
  accent: { light: '#00758A', dark: '#49BACD' },
  aboutLabel: 'merrow_content',
  welcomeNote: { prefix: 'merrow_', icon: 'merrow_icon' },
};
