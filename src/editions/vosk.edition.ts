/*
 * Asks more of a member than the shared settings do: a company is needed, and the former card has
 * four fields but no picture. Waiting text, slogan and legal pages stay as `common` has them.
 */
import type { EditionConfig } from './edition-config';
import { common } from './common.ts';

export const AppConfig: EditionConfig = {
  ...common,
  appName: 'Vosk',
  appId: 'org.example.vosk',
  accent: { light: '#3A4FA3', dark: '#9DACF0' },
  pollOptionBgColor: 'rgba(96,120,220, 0.5)',
  colours: {
    'sign-in-panel': 'var(--paper)',
    'sign-in-ink': 'var(--on-paper)',
    'sign-in-terms': 'var(--on-paper)',
    'sign-in-field': 'var(--paper-2)',
  },
  logoWidth: 32,
  membershipOnPicture: true,
  needsCompany: true,
  formerCard: { fields: ['name', 'designation', 'attribute_1', 'attribute_2'], picture: false, behindMask: false },
  aboutLabel: 'vosk_content',
  welcomeNote: { prefix: 'vosk_', icon: 'vosk_icon' },
};
