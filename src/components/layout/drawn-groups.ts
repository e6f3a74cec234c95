import { afterRenderEffect, type Signal, signal } from '@angular/core';

/** How many groups of a long list are drawn: one more in each frame. All at once, they would hold up the finger. */
export function drawnGroups(groups: Signal<readonly unknown[]>): Signal<number> {
  const drawn = signal(1);
  afterRenderEffect(() => {
    const missing = groups().length - drawn();
    if (missing > 0) requestAnimationFrame(() => drawn.update(count => count + 1));
    else if (missing < 0) drawn.set(groups().length || 1);
  });
  return drawn.asReadonly();
}
