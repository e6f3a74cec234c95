import type { LabelName } from '../text/labels';

/**
 * What one build is made for. Everything in which editions differ has a name here, so that no page asks for the edition's
 * own. What a community's administrators may change comes from the server instead. A new edition is one more file beside
 * this one, and its pictures, which scripts/edition-pictures.mjs draws.
 */
export interface EditionConfig {
  appName: string;
  /** Under which phones and their stores know the app. It can't change once a store has it. */
  appId: string;
  /** Base address of the community's server, without a final slash; "" is the address that the page came from. */
  serverUrl: string;
  releaseDate: string;
  releaseVersion: string;
  /** "P" for production; "T" marks a test build in the headers. */
  releaseType: 'P' | 'T';
  websiteUrl: string;
  shareCardUrl: string;
  privacyUrl: string;
  termsUrl: string;
  cloudProjectConfig: {
    apiKey: string;
    authDomain: string;
    projectId: string;
    storageBucket: string;
    messagingSenderId: string;
    appId: string;
    measurementId: string;
  };
  files: { video: string; audio: string };
  cardTitleTextLimit: number;
  config: string;
  labelsConfig: string;

  /** True: realtime channels and file store are answered by the community's own server. */
  localServices: boolean;
  realtimeKey: string;
  realtimeCluster: string;
  geocoder: string;
  /** How a link to a meeting is recognised in a chat. */
  meetingPrefix: string;
  meetingPages: [string, string];
  /** The pictures a mask may wear, in a fixed order; the first stands for a missing one. */
  maskPictures: string[];
  shareRecipient: string;
  productUrl: string;

  /** The colour of what can be tapped and what is chosen, as "#rrggbb", on light and on dark ground. */
  accent: { light: string; dark: string };
  pollOptionBgColor: string;
  /** Tokens of `theme/tokens.css` that have other values here. */
  colours: Partial<Record<EditionColour, string>>;
  /** In pixels; without it the logo is as high as the line that it stands in. */
  logoWidth?: number;

  /** Where "Validating..." stands on the waiting page. */
  waitingText: 'middle' | 'bottom';
  hasSlogan: boolean;
  /** The privacy policy and the terms open inside the app, or in the phone's own browser. */
  legalPagesOpen: { atSignIn: 'in-app' | 'system'; inMenu: 'in-app' | 'system' };
  /** The membership card lies on the picture of the sign-in page. */
  membershipOnPicture: boolean;
  /** What the membership card asks for where the community doesn't configure it; without it nobody finishes that card. */
  formerCard?: FormerCard;
  /** A profile without a company can't be saved where the community asks for one. */
  needsCompany: boolean;
  /** The label of the row for a member's position on that card. */
  positionLabel: 'designation_placeholder' | 'position_placeholder';
  /** The label that holds the text of the about page. */
  aboutLabel: LabelName<'ABOUT'> | null;
  /** How the labels of the welcome note begin, and which one names its picture. */
  welcomeNote: { prefix: WelcomeNote; icon: LabelName<'WELCOMENOTE'> };
  /** The app for iPhones can be had; otherwise invitations say that it is coming. */
  hasIosApp: boolean;
}

type WelcomeNote =
  LabelName<'WELCOMENOTE'> extends infer Name ? (Name extends `${infer Prefix}welcome_note` ? Prefix : never) : never;

type EditionColour =
  | 'sign-in-panel'
  | 'sign-in-ink'
  | 'sign-in-terms'
  | 'sign-in-version'
  | 'sign-in-field'
  | 'membership-title'
  | 'follow'
  | 'following'
  | 'following-ground';

/** Age, place and these; a member behind a mask needs its name in place of them, or can't finish the card at all. */
export interface FormerCard {
  fields: ('name' | 'designation' | 'attribute_1' | 'attribute_2')[];
  picture: boolean;
  behindMask: boolean;
}
