/*
 * Answers requests for the app's configuration and labels without using a viewer, so they work
 * before anybody has signed in. What the community has stored comes first, and defaults fill the
 * gaps.
 */
import type { LabelsConfig } from '../../src/records/settings.ts';
import { toAddress } from '../community/addresses.ts';
import { readConfig, readKept } from '../community/settings.ts';
import { openGet } from '../http/route.ts';
import { notFound } from '../http/refusal.ts';
import { labelsIn } from '../labels/labels.ts';

export const settingsRoutes = [
  openGet('/util/get-config/merrow', {}, call => {
    const config = readConfig(call.db);
    // The spread comes first so that the three keys below replace the stored ones. An empty string
    // falls back to the default just as a missing value does.
    return {
      ...config,
      // Invitations by other apps end with these three. Whoever has neither seen the app nor its address must find in.
      android_url: toAddress(call, config.android_url || '/site/android'),
      ios_url: toAddress(call, config.ios_url || '/site/ios'),
      share_message:
        config.share_message ||
        `Open ${call.origin} and sign in with your e-mail address: the code to sign in will come to you.`,
    };
  }),

  openGet('/util/get/onboarding/labels/MERROW', {}, ({ db, language }): LabelsConfig => {
    // A missing row gives empty roles and fields, not a refusal; a stored one is read in the
    // language of the request.
    const labels = db.value<string>("SELECT value FROM settings WHERE name = 'labels'");
    return labels === undefined ? { roles: [], fields: {} } : readKept(labels, language);
  }),

  openGet('/util/get/labels/:language', {}, ({ params }) => labelsIn(params.language) ?? notFound('language')),

  openGet('/flash/init', {}, () => ({ mixpanel_token: '' })),
];
