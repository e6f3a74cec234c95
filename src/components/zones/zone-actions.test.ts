import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { Failure } from '../../providers/api/failure';
import { ZoneApi } from '../../providers/api/zone-api';
import { GlobalStore } from '../../providers/global-store';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import type { Zone, ZoneOverviewItem } from '../../records/zones';
import { ZoneActions } from './zone-actions';

function zones({ joins = true, leaves = true } = {}) {
  // Pages and messages share this list, so a comparison also checks their order.
  const done: string[] = [];
  const page = async (name: string) => void done.push(name);
  TestBed.configureTestingModule({
    providers: [
      {
        provide: Navigation,
        useValue: {
          // The member is still on the page when asked, so leaving goes on to the tabs.
          here: () => async () => true,
          push: page,
          setRoot: page,
          // Only 'success' counts as joined; undefined is what a dismissed question gives here,
          // and open then stops.
          popover: async () => (joins ? 'success' : undefined),
        },
      },
      {
        provide: Overlays,
        useValue: {
          // Runs the work directly and lets its failure through, so that leave can catch it.
          during: (_: string, work: () => Promise<unknown>) => work(),
          tell: async (message: string) => void done.push(message),
          tellFailure: async ({ message }: Failure) => void done.push(message),
        },
      },
      {
        provide: ZoneApi,
        useValue: {
          leave: async () => {
            if (!leaves) throw new Failure('Founders stay', 0);
            return 'You have left';
          },
        },
      },
    ],
  });
  // Changed is a function because the store has to be read after the action, not while setting up.
  return { actions: TestBed.inject(ZoneActions), changed: () => TestBed.inject(GlobalStore).isZoneEdited(), done };
}

/**
 * The extra fields are spread last and can replace the id or type given before them.
 */
const tile = (zone_type: 'PUBLIC' | 'PRIVATE', is_member: boolean, zone: Partial<Zone> = {}) =>
  ({ zone: { id: '7', zone_type, ...zone }, is_member, count: 0 }) as ZoneOverviewItem;
const umbrella = { zone_meta_type: 'COLLECTIVE_PARENT' } as const;

// The private zone opens without a question although the member isn't in it: joining is asked for
// public zones alone. The umbrella rule comes before that question, so the first umbrella opens
// the list without one.
it.each([
  { what: 'a zone of the member', item: tile('PUBLIC', true), opens: ['ZoneTimelinePage'] },
  { what: 'a private zone', item: tile('PRIVATE', false), opens: ['ZoneTimelinePage'] },
  { what: 'a zone just joined', item: tile('PUBLIC', false), opens: ['ZoneTimelinePage'], changed: '7' },
  { what: 'a zone not joined', item: tile('PUBLIC', false), joins: false, opens: [] },
  { what: 'an umbrella', item: tile('PUBLIC', false, umbrella), opens: ['PublicZonesPage'] },
  {
    what: 'an umbrella among all zones',
    item: tile('PUBLIC', true, umbrella),
    isAmongAll: true,
    opens: ['ZoneTimelinePage'],
  },
])('$what opens $opens', async ({ item, joins, isAmongAll, opens, changed = null }) => {
  // Rows that leave joins out pass undefined, which takes the default of true.
  const zone = zones({ joins });
  await zone.actions.open(item, isAmongAll);
  expect(zone.done).toEqual(opens);
  expect(zone.changed()).toBe(changed);
});

// The tabs come before the message, so the farewell appears over them. A refusal leaves one
// message, no change of page and no mark.
it.each([
  { leaves: true, done: ['TabsPage', 'You have left'], changed: '7' },
  { leaves: false, done: ['Founders stay'], changed: null },
])('leaving leads to $done', async ({ leaves, done, changed }) => {
  const zone = zones({ leaves });
  await zone.actions.leave({ id: '7' } as Zone);
  expect(zone.done).toEqual(done);
  expect(zone.changed()).toBe(changed);
});
