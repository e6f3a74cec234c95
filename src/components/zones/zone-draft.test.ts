/*
 * Checks how a zone becomes the draft of its form, and how the edits in a draft are laid over a
 * zone that others have changed meanwhile. The first case gives `draftOf` tags of several
 * categories, one of them empty. The tables after it give `changedOn` three states of one zone,
 * first for whole fields, then for lists of tags.
 */
import { expect, it } from 'vitest';
import type { ZoneDraft } from '../../providers/api/zone-api';
import type { ZoneHashtag } from '../../records/hashtags';
import type { Zone } from '../../records/zones';
import { changedOn, draftOf, NEW_ZONE } from './zone-draft';

it('takes every tag of the zone into one list at least', () => {
  const tags = ['WORK', 'LIFE', 'BOTH', ''].map(
    type => ({ hashtag: { name: `a ${type} tag`, hashtag_group_type: type } }) as ZoneHashtag,
  );
  const { work_hashtags, life_hashtags } = draftOf({ image: null } as Zone, tags);
  expect(work_hashtags).toEqual(['a WORK tag', 'a BOTH tag']);
  // An empty category counts as life, since only WORK keeps a tag out of this list.
  expect(life_hashtags).toEqual(['a LIFE tag', 'a BOTH tag', 'a  tag']);
});

const zone = (changes: Partial<ZoneDraft> = {}): ZoneDraft => ({
  ...NEW_ZONE,
  name: 'Market Cooks',
  description: 'On Saturday',
  work_hashtags: ['teaching'],
  life_hashtags: ['food', 'recipes'],
  ...changes,
});

it.each<{ what: string; now?: Partial<ZoneDraft>; after: Partial<ZoneDraft> }>([
  { what: 'sends what was entered', after: { name: 'Cooks', life_hashtags: ['recipes', 'food'] } },
  { what: 'keeps what another leader has written', now: { description: 'On Sunday' }, after: { name: 'Cooks' } },
])('$what', ({ now, after }) => {
  expect(changedOn(zone(now), zone(), zone(after))).toEqual(zone({ ...now, ...after }));
});

it.each([
  { before: ['a', 'b'], after: ['b', 'c'], now: ['a', 'b', 'd'], sent: ['b', 'c', 'd'] },
  { before: ['a', 'b'], after: ['a', 'b'], now: ['b'], sent: ['b'] },
  { before: ['a'], after: ['a', 'b'], now: ['a', 'b'], sent: ['a', 'b'] },
  // They hadn't come when the form was opened.
  { before: [], after: ['c'], now: ['a', 'b'], sent: ['c', 'a', 'b'] },
])('from $before to $after while there are $now by now: $sent', ({ before, after, now, sent }) => {
  const [then, mine, theirs] = [before, after, now].map(life_hashtags => zone({ life_hashtags }));
  // The arguments go in as now, before, after, unlike the columns of the table. In the first row,
  // a was taken out and stays out, c was added, and d from the others comes last.
  expect(changedOn(theirs, then, mine).life_hashtags).toEqual(sent);
});
