import { createEnvironmentInjector, EnvironmentInjector, inject, type Type } from '@angular/core';
import { loadPart } from '../device/app-parts';

/**
 * A service of a library that is loaded with its first use, not with the first page. A load that fails is tried again by
 * the next use; Angular's `injectAsync` would give up for the whole run.
 */
export function later<T>(load: () => Promise<Type<T>>): () => Promise<T> {
  const injector = inject(EnvironmentInjector);
  let service: Promise<T> | undefined;
  const make = async (): Promise<T> => {
    try {
      const type = await loadPart(load);
      // Not every one of them is provided everywhere.
      return injector.get(type, null) ?? createEnvironmentInjector([type], injector).get(type);
    } catch (error) {
      service = undefined;
      throw error;
    }
  };
  return () => (service ??= make());
}
