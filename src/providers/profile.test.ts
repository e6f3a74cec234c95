/*
 * Checks which of several overlapping reads of the profile ProfileService keeps, with an Api whose
 * answers the test hands out in an order of its own.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import type { MemberProfile } from '../records/members';
import { Api } from './api/api';
import { ProfileService } from './profile';

const named = (name: string) => ({ name }) as MemberProfile;

it('lets no record that was overtaken on its way bring back what the member has changed since', async () => {
  const answers: ((profile: MemberProfile) => void)[] = [];
  const get = () => new Promise(answer => answers.push(answer));
  TestBed.configureTestingModule({ providers: [{ provide: Api, useValue: { token: 'member', get } }] });
  const profile = TestBed.inject(ProfileService);
  const loads = [profile.load(), profile.load(), profile.load()];
  // `request` counts from 0 and the service from 1, so `come(1, …)` answers its request 2.
  const come = async (request: number, name: string) => {
    answers[request](named(name));
    await loads[request];
    return profile.me()?.name;
  };
  expect(await come(1, 'Asha Rao')).toBe('Asha Rao');
  expect(await come(0, 'Asha Menon')).toBe('Asha Rao');
  // Takes the number of the last request, 3, so the answer to that one, which comes next, is not
  // above `known` and is dropped.
  await profile.take(named('Asha Pinto'));
  expect(await come(2, 'Asha Rao')).toBe('Asha Pinto');
  loads.push(profile.load());
  expect(await come(3, 'Asha')).toBe('Asha');
});
