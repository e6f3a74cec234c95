/*
 * Builds on the shared settings, with the accent colouring the follow button's tokens. No poll
 * colour is set, so the shared one stays. `legalPagesOpen` replaces the shared pair whole, hence
 * both parts are named.
 */
import type { EditionConfig } from './edition-config';
import { common } from './common.ts';

export const AppConfig: EditionConfig = {
  ...common,
  appName: 'tessaloCorp',
  appId: 'org.example.tessalocorp',
  accent: { light: '#00758A', dark: '#49BACD' },
  colours: {
    'sign-in-version': 'var(--on-box)',
    follow: 'var(--accent)',
    following: 'var(--on-accent)',
    'following-ground': 'var(--accent)',
  },
  logoWidth: 90,
  hasSlogan: true,
  legalPagesOpen: { atSignIn: 'in-app', inMenu: 'in-app' },
  membershipOnPicture: true,
  formerCard: { fields: ['name'], picture: true, behindMask: true },
  positionLabel: 'designation_placeholder',
  aboutLabel: 'content',
  welcomeNote: { prefix: '', icon: 'tqc_icon' },
};
