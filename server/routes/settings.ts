import type { LabelsConfig } from '../../src/records/settings.ts';
import { toAddress } from '../community/addresses.ts';
import { readConfig, readSetting } from '../community/settings.ts';
import { openGet } from '../http/route.ts';
import { notFound } from '../http/refusal.ts';
import { labelsIn } from '../labels/labels.ts';

export const settingsRoutes = [
  openGet('/util/get-config/merrow', {}, call => {
    const { android_url = '', ios_url = '', ...config } = readConfig(call.db);
    return { ...config, android_url: toAddress(call, android_url), ios_url: toAddress(call, ios_url) };
  }),

  openGet(
    '/util/get/onboarding/labels/MERROW',
    {},
    ({ db }) => readSetting<LabelsConfig>(db, 'labels') ?? { roles: [], fields: {} },
  ),

  openGet('/util/get/labels/:language', {}, ({ params }) => labelsIn(params.language) ?? notFound('language')),

  openGet('/flash/init', {}, () => ({ mixpanel_token: '' })),
];
