/*
 * Applies the label changes that the README gives as examples to an empty server, then reads the
 * labels in English and Hindi.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { LabelsConfig } from '../../src/records/settings.ts';
import { openTestServer } from '../test-server.ts';

test('labels are read in the language of the app, and as they were typed where the community has changed them', async () => {
  const server = await openTestServer({ empty: true });
  const readme = await readFile(join(import.meta.dirname, '../../README.md'), 'utf8');
  // The statements come from the README itself, so an example that no longer fits the settings
  // table fails here.
  for (const [, statement] of readme.matchAll(/"(UPDATE settings .+?)"/g)) {
    // One row must come back from each; the statement is passed as the message to show which one
    // failed.
    expect(server.rows(statement), statement).toHaveLength(1);
  }
  const labels = async (language: string) => {
    const headers = { 'accept-language': language };
    const answer = await fetch(`${server.url}/util/get/onboarding/labels/MERROW`, { headers });
    const { roles, fields } = ((await answer.json()) as { data: LabelsConfig }).data;
    return [roles, fields.member, fields.guide].map(list => list.map(({ label }) => label));
  };
  const [english, hindi] = [
    ['Name', 'Location', 'Position', 'Company'],
    ['नाम', 'लोकेशन', 'पद', 'कंपनी'],
  ];
  // 'Guide' and 'Hobbies' read the same in both answers, while the other labels follow the
  // language.
  expect(await labels('en')).toEqual([['Member', 'Guide'], [...english, 'Hobbies'], english]);
  expect(await labels('hi')).toEqual([['सदस्य', 'Guide'], [...hindi, 'Hobbies'], hindi]);
  await server.close();
});
