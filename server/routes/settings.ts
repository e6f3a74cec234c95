import type { LabelsConfig, ServerConfig } from '../../src/records/settings.ts';
import { readSetting } from '../community/settings.ts';
import { openGet } from '../http/route.ts';
import { notFound } from '../http/refusal.ts';
import { labelsIn } from '../labels/labels.ts';

export const settingsRoutes = [
  openGet('/util/get-config/merrow', {}, ({ db }) => readSetting<ServerConfig>(db, 'config') ?? {}),

  openGet('/util/get/onboarding/labels/MERROW', {}, ({ db }) =>
    readSetting<LabelsConfig>(db, 'labels') ?? { roles: [], fields: {} }),

  openGet('/util/get/labels/:language', {}, ({ params }) => labelsIn(params.language) ?? notFound('language')),

  openGet('/flash/init', {}, () => ({ mixpanel_token: '' })),
];
