/*
 * Checks that nothing begun under one identity is saved into the other, be it card, profile or
 * picture. OwnCard and OwnPicture are the real classes; the services around them are stubs. Both
 * read the signal that holds the current identity, so a test switches between member and mask by
 * setting it, even in the middle of an upload.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it, vi } from 'vitest';
import { PictureChooser } from '../media/picture-chooser';
import { MembershipApi } from '../../providers/api/membership-api';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { Uploads } from '../../providers/uploads';
import type { MemberProfile } from '../../records/members';
import { OwnCard } from './own-card';
import { OwnPicture } from './own-picture';

/**
 * Member and mask are two records with different ids; the id is what OwnCard compares, while
 * user_mode decides what a tap on the picture does.
 */
const member = { id: '1', user_mode: 'NORMAL', profile_image: { url: 'me.jpg' } } as MemberProfile;
const mask = { id: '1_mask', user_mode: 'AVATAR', profile_image: { url: 'owl.png' } } as MemberProfile;

const me = signal<MemberProfile | null>(member);
const api = { update: vi.fn(), updateProfile: vi.fn(), updateProfleImg: vi.fn() };
const chooser = { choose: vi.fn(async () => new Blob()) };
const navigation = { modal: vi.fn() };
/**
 * Runs the work at once and hands back its promise, so a failed upload still reaches the catch
 * block in OwnPicture.change.
 */
const overlays = { during: (_text: string, work: () => unknown) => work(), tell: vi.fn(), tellFailure: vi.fn() };
const uploads = { photos: vi.fn(async () => ['new.jpg']) };

// Clearing resets the recorded calls but keeps the implementations given to vi.fn, so the chooser
// and uploads still answer. The two URL functions are replaced because the preview needs them.
beforeEach(() => {
  vi.clearAllMocks();
  me.set(member);
  URL.createObjectURL = () => 'blob:preview';
  URL.revokeObjectURL = () => undefined;
  // Taking a record writes it into the shared signal, which lets a test read the changed picture
  // from there.
  const profile = { me, take: async (taken: MemberProfile) => me.set(taken) };
  TestBed.configureTestingModule({
    providers: [
      OwnPicture,
      { provide: MembershipApi, useValue: api },
      { provide: PictureChooser, useValue: chooser },
      { provide: Navigation, useValue: navigation },
      { provide: Overlays, useValue: overlays },
      { provide: ProfileService, useValue: profile },
      { provide: Uploads, useValue: uploads },
    ],
  });
});

it('saves nothing into another identity than the one on which it was begun', async () => {
  const card = TestBed.inject(OwnCard);
  // The three saves start as soon as this is called, so the identity must be set beforehand.
  const saves = (begunAs: string) => [
    card.saveCard(begunAs, {}),
    card.saveProfile(begunAs, { designation: 'Architect' }),
    card.savePicture(begunAs, 'me.jpg'),
  ];
  await Promise.all(saves('1'));
  const requests = [api.update, api.updateProfile, api.updateProfleImg];
  expect(requests.map(request => request.mock.calls.length)).toEqual([1, 1, 1]);

  // Masked, switching at this moment, and the other way round.
  for (const [inUse, begunAs] of [
    [mask, '1'],
    [null, '1'],
    [member, '1_mask'],
  ] as const) {
    // While switching, the signal holds null; no id matches that, so saving is refused then too.
    me.set(inUse);
    for (const save of saves(begunAs)) await expect(save).rejects.toThrow('other_identity');
  }
  // Still one call each: the refusal comes before the request, not after it.
  expect(requests.map(request => request.mock.calls.length)).toEqual([1, 1, 1]);
});

it('changes the picture of the member, and never that of a mask', async () => {
  const picture = TestBed.inject(OwnPicture);
  await picture.change({ uploading: '' });
  expect(me()?.profile_image).toEqual({ url: 'new.jpg' });

  // The mask is put on while the photo is on its way.
  uploads.photos.mockImplementationOnce(async () => {
    me.set(mask);
    return ['late.jpg'];
  });
  await picture.change({ uploading: '' });
  expect(overlays.tellFailure).toHaveBeenCalledOnce();

  // With the mask on, the tap opens the viewer with the mask's own picture. The chooser therefore
  // stays at two calls, both from the member's changes.
  await picture.change({ uploading: '' });
  expect(chooser.choose).toHaveBeenCalledTimes(2);
  expect(navigation.modal.mock.calls[0]?.[1]).toMatchObject({ photos: [{ url: 'owl.png' }] });
  expect(api.updateProfleImg.mock.calls).toEqual([['new.jpg']]);
  expect(me()).toBe(mask);
});
