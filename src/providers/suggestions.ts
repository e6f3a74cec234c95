import { linkedSignal, resource, type Signal } from '@angular/core';

/**
 * What is suggested for a text while it is being typed. The last suggestions stay until those for the new text have come, and
 * also when these fail. `query` is undefined while there is nothing to look for; then `otherwise` stands there, if given.
 */
export function suggestions<T>(
  query: () => string | undefined,
  load: (query: string) => Promise<readonly T[]>,
  otherwise?: () => readonly T[],
): Signal<readonly T[]> {
  const found = resource({ params: query, loader: ({ params }) => load(params) });
  return linkedSignal<readonly T[] | undefined, readonly T[]>({
    source: () => {
      if (otherwise && query() === undefined) return otherwise();
      return found.hasValue() ? found.value() : undefined;
    },
    computation: (latest, before) => latest ?? before?.value ?? [],
  });
}
