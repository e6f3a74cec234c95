/*
 * Checks that `later` shares one service between uses and forgets a failed load, so that the next
 * use tries again.
 */
import { Injectable, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { later } from './later';

/**
 * Provided nowhere, so `later` has to create an injector of its own for it.
 */
@Injectable()
class Controller {}

it('loads once, and again after a failure', async () => {
  const load = vi
    .fn<() => Promise<Type<Controller>>>()
    .mockRejectedValueOnce(new Error('lost'))
    .mockResolvedValue(Controller);
  const controller = TestBed.runInInjectionContext(() => later(load));
  await expect(controller()).rejects.toThrow('lost');
  expect(await controller()).toBeInstanceOf(Controller);
  expect(await controller()).toBe(await controller());
  expect(load).toHaveBeenCalledTimes(2);
});
