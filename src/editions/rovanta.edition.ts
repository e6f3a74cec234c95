/*
 * Moves the sign-in page onto paper colours and changes where texts and legal pages appear. The
 * spread is shallow: `legalPagesOpen` replaces the shared object whole, so both of its parts must
 * be given.
 */
import type { EditionConfig } from './edition-config';
import { common } from './common.ts';

export const AppConfig: EditionConfig = {
  ...common,
  appName: 'Rovanta',
  appId: 'org.example.rovanta',
  accent: { light: '#9C4A12', dark: '#EBA36B' },
  pollOptionBgColor: 'rgba(222,130,62, 0.5)',
  colours: {
    'sign-in-panel': 'var(--paper)',
    'sign-in-ink': 'var(--on-paper)',
    'sign-in-terms': 'var(--on-paper-2)',
    'sign-in-field': 'var(--paper-2)',
    'membership-title': 'var(--ink-2)',
  },
  logoWidth: 90,
  waitingText: 'middle',
  legalPagesOpen: { atSignIn: 'system', inMenu: 'system' },
  formerCard: { fields: ['name'], picture: true, behindMask: true },
  aboutLabel: 'rv_content',
  welcomeNote: { prefix: 'rv_', icon: 'tqc_icon' },
  hasIosApp: false,
};
