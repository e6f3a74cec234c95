/*
 * Checks which page `FirstPage` chooses from the member's flags, the community's settings and its
 * roles, with a stubbed `Api` in place of the server.
 */
import { TestBed } from '@angular/core/testing';
import { describe, expect, it, vi } from 'vitest';
import { Api } from './api/api';
import { FirstPage } from './first-page';

const role = (value: string) => ({ value, label: value });

/** The page for a member of a community that answers so; a missing answer never comes. */
function pageFor(member: object, community: { settings?: object; roles?: string[] }) {
  // Settings stand at 0 and roles at 1, the index that `get` derives from the path.
  const answers = [community.settings, community.roles && { roles: community.roles.map(role), fields: {} }];
  const get = (path: string) => {
    const answer = answers[path.includes('labels') ? 1 : 0];
    return answer ? Promise.resolve(answer) : new Promise(() => undefined);
  };
  TestBed.configureTestingModule({ providers: [{ provide: Api, useValue: { get } }] });
  return TestBed.inject(FirstPage).of(member);
}

const chooses = { settings: { multiple_memberships_enabled: 1 }, roles: ['alumni', 'staff'] };

describe('the first page', () => {
  // The first row is decided by the member alone. In the fourth, a missing `is_first_time` doesn't
  // count as 0. The last two lack one condition each for a choice: a second role, or multiple
  // memberships.
  it.each([
    ['TabsPage', { is_profile_complete: 1, is_first_time: 0 }, chooses],
    ['Onboarding02Page', { is_profile_complete: 1, is_first_time: 1 }, chooses],
    ['Onboarding02Page', { is_profile_complete: 0, is_first_time: 0 }, chooses],
    ['Onboarding02Page', { is_profile_complete: 1 }, chooses],
    ['Onboarding03Page', {}, { ...chooses, roles: ['alumni'] }],
    ['Onboarding03Page', {}, { ...chooses, settings: { multiple_memberships_enabled: 0 } }],
  ])('is %s for %j', async (page, member, community) => {
    expect(await pageFor(member, community)).toBe(page);
  });

  it('is not kept back by roles that never come', async () => {
    vi.useFakeTimers();
    try {
      // The timeout starts within this call, so the fake timers must be in place already. After
      // 3000 ms the role list is still empty, which offers no choice.
      const page = pageFor({}, { settings: chooses.settings });
      await vi.advanceTimersByTimeAsync(3000);
      expect(await page).toBe('Onboarding03Page');
    } finally {
      vi.useRealTimers();
    }
  });
});
