/*
 * Checks that the list of members stays complete when a removal made here and the news of it
 * arrive together. A small fake server pages through `ids`, and the fake `listen` hands out the
 * callback with which the test plays the news.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { ZoneApi } from '../../providers/api/zone-api';
import { Realtime } from '../../providers/realtime';
import type { Zone } from '../../records/zones';
import { ZoneMembers } from './zone-members';

it.each([
  { members: 2, left: 1 },
  { members: 45, left: 44 },
])('whoever takes out one of $members members still sees the others once the zone tells of it', async each => {
  let ids = Array.from({ length: each.members }, (_, id) => `${id}`);
  let hear = () => {};
  const api = {
    zone: async () => ({ id: '7', zone_websocket_channel: 'a', members_count: ids.length }),
    status: async () => ({ role: ['FOUNDER'] }),
    // Pages count from 1 and hold 20, as in `ZoneMembers`: 45 members come as 20, 20 and 5.
    members: async (_id: string, _name: string, page: number) =>
      ids.slice(page * 20 - 20, page * 20).map(id => ({ user: { id }, role: ['MEMBER'] })),
  };
  const listen = (_channel: string, _event: string, heard: () => void) => {
    hear = heard;
    return () => undefined;
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: Realtime, useValue: { listen } },
      { provide: ZoneApi, useValue: api },
    ],
  });
  const zone = signal({ id: '7', zone_websocket_channel: 'a', members_count: each.members } as Zone);
  const members = TestBed.runInInjectionContext(() => new ZoneMembers(zone));
  // Runs the effect that starts listening; before it, `hear` is still the empty function.
  TestBed.tick();
  await members.first();
  while (members.rows().length < each.members) await members.next();

  ids = ids.slice(1);
  members.selectedUsers.set(new Set(['0']));
  // Of 45 members 44 rows stay, which `takeOut` counts as two full pages.
  members.takeOut();
  hear();
  // A timer fires after the promises that are already waiting, so the fake answers have arrived by
  // then.
  await new Promise(resolve => setTimeout(resolve));
  expect(members.rows().map(({ user }) => user.id)).toEqual(ids);
  expect(ids).toHaveLength(each.left);
  expect(members.count()).toBe(each.left);
});
