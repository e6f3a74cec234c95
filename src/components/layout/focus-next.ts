import { afterNextRender, EnvironmentInjector, inject } from '@angular/core';

/**
 * For controls that disappear with their tap: the focus would fall back to the top of the page. The returned function gives it
 * to what takes their place, once that is drawn.
 */
export function focusNext(): (find: () => Element | null | undefined) => void {
  // The control itself, with its own injector, may be gone by then.
  const injector = inject(EnvironmentInjector);
  return find => {
    const hasKeyboard = !!document.activeElement?.matches(':focus-visible');
    const focus = () => {
      const next = find();
      if (!(next instanceof HTMLElement)) return;
      const isField = next.matches('input, textarea');
      // Under a finger, a field would open the phone's keyboard.
      if (isField && !hasKeyboard) return;
      if (!isField && !next.matches('a, button')) next.tabIndex = -1;
      next.focus({ preventScroll: true });
    };
    afterNextRender(focus, { injector });
  };
}
