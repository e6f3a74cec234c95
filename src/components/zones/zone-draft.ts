import type { ZoneDraft } from '../../providers/api/zone-api';
import type { ZoneHashtag } from '../../records/hashtags';
import type { Zone } from '../../records/zones';

export const NEW_ZONE: ZoneDraft = {
  cover_image: null,
  name: '',
  description: '',
  content_sharable: true,
  work_hashtags: [],
  life_hashtags: [],
};

/** A zone as its form shows it. A tag of work and life stands in both lists, and none in neither, or the next update would lose it. */
export function draftOf(zone: Zone, tags: readonly ZoneHashtag[]): ZoneDraft {
  const named = (belongs: (category: string) => boolean) =>
    tags.filter(({ hashtag }) => belongs(hashtag.hashtag_group_type)).map(({ hashtag }) => hashtag.name);
  return {
    cover_image: zone.image?.url ?? null,
    name: zone.name,
    description: zone.description,
    content_sharable: zone.content_sharable,
    work_hashtags: named(category => category === 'WORK' || category === 'BOTH'),
    life_hashtags: named(category => category !== 'WORK'),
  };
}

/** What the member changed between `before` and `after`, on the zone as it stands by now: others may have changed it as well. */
export function changedOn(now: ZoneDraft, before: ZoneDraft, after: ZoneDraft): ZoneDraft {
  const value = <K extends keyof ZoneDraft>(key: K) => (after[key] === before[key] ? now[key] : after[key]);
  const tags = (key: 'work_hashtags' | 'life_hashtags') => [
    ...after[key].filter(tag => now[key].includes(tag) || !before[key].includes(tag)),
    ...now[key].filter(tag => !before[key].includes(tag) && !after[key].includes(tag)),
  ];
  return {
    cover_image: value('cover_image'),
    name: value('name'),
    description: value('description'),
    content_sharable: value('content_sharable'),
    work_hashtags: tags('work_hashtags'),
    life_hashtags: tags('life_hashtags'),
  };
}
