import type { EditionConfig } from './edition-config';
import { common } from './common.ts';

export const AppConfig: EditionConfig = {
  ...common,
  appName: 'Pell',
  appId: 'org.example.pell',
  accent: { light: '#8A3A78', dark: '#DE9BCD' },
  pollOptionBgColor: 'rgba(196,98,174, 0.5)',
  // It presents itself on its web site only.
  aboutLabel: null,
  welcomeNote: { prefix: 'pellhall_', icon: 'pellhall_icon' },
};
