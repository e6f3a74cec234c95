export type EditionName = 'tessaloCorp' | 'Rovanta' | 'Vosk' | 'Kelmo' | 'Merrow' | 'Pell';

/** What one build is made for. Everything that a community's administrators may change comes from the server instead. */
export interface EditionConfig {
  production: boolean;
  /** Base address of the community's server, without a final slash; "" is the address that the page came from. */
  serverUrl: string;
  appName: EditionName;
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
  cardTitleTextLimit: string;
  cardDescrpTextLimit: string;
  config: string;
  /** The colour of what can be tapped and what is chosen, as "#rrggbb", on light and on dark ground. */
  accent: { light: string; dark: string };
  pollOptionBgColor: string;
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
}
