import { LONGEST } from '../text/lengths.ts';
import type { EditionConfig } from './edition-config';

/** Filled in by a build that is given a server; a phone can't do without. */
declare const SERVER_URL: string | undefined;

/** What editions share unless they say otherwise: a community server on one machine, and the looks of most of them. */
export const common = {
  serverUrl: typeof SERVER_URL === 'string' ? SERVER_URL : '',
  releaseDate: '29-Jun-2021',
  releaseVersion: '5.9.0',
  releaseType: 'P',
  websiteUrl: '/site/home',
  shareCardUrl: '/site/card/',
  privacyUrl: '/site/privacy',
  termsUrl: '/site/terms',
  cloudProjectConfig: {
    apiKey: 'local',
    authDomain: 'local',
    projectId: 'local',
    storageBucket: 'local',
    messagingSenderId: 'local',
    appId: 'local',
    measurementId: 'local',
  },
  files: { video: '/MerrowVidoes/', audio: '/ MerrowAudios/' },
  cardTitleTextLimit: LONGEST.card,
  config: '/util/get-config/merrow',
  labelsConfig: '/util/get/onboarding/labels/MERROW',
  localServices: true,
  realtimeKey: 'merrow',
  realtimeCluster: 'mt1',
  geocoder: '/geocode',
  meetingPrefix: '/meet/',
  meetingPages: ['/site/room', '/site/meeting'],
  maskPictures: Array.from({ length: 84 }, (_, i) => `/masks/${String(i + 1).padStart(2, '0')}.png`),
  shareRecipient: 'friend@example.org',
  productUrl: '/site/product',

  pollOptionBgColor: 'rgba(0,156,180, 0.5)',
  colours: {},
  waitingText: 'bottom',
  hasSlogan: false,
  legalPagesOpen: { atSignIn: 'system', inMenu: 'in-app' },
  membershipOnPicture: false,
  needsCompany: false,
  positionLabel: 'position_placeholder',
  hasIosApp: true,
} satisfies Partial<EditionConfig>;
