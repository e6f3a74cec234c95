import { afterRenderEffect, computed, type Signal, signal } from '@angular/core';

/** A long list in groups, and how many of them are drawn: one more in each frame. All at once, they would hold up the finger. */
export function inSteps<T>(items: Signal<readonly T[]>, size: number) {
  const groups = computed(() =>
    Array.from({ length: Math.ceil(items().length / size) }, (_, at) => items().slice(at * size, (at + 1) * size)),
  );
  const drawn = signal(1);
  afterRenderEffect(() => {
    const missing = groups().length - drawn();
    if (missing > 0) requestAnimationFrame(() => drawn.update(count => count + 1));
    else if (missing < 0) drawn.set(groups().length || 1);
  });
  return { groups, drawn: drawn.asReadonly() };
}
