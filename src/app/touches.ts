/** The taps of one double tap follow each other sooner. Nobody has seen by then what came in place of the first one's aim. */
const QUICK_MS = 300;

/** Near the edge, a finger on a slider, or on photos that can go back sideways, would pull the side menu out as well. */
export function moveOneThing(pages: Element): void {
  const keep = (touch: Event) => {
    for (let part = touch.target as Element | null; part && part !== pages; part = part.parentElement) {
      if (part.scrollLeft || part.matches('[type=range]')) return touch.stopPropagation();
    }
  };
  for (const event of ['touchstart', 'mousedown']) pages.addEventListener(event, keep, { passive: true });
}

/** The second tap of a quick finger is meant for the page or dialog of the first: below or above it, it chooses nothing. */
export function meetOnePlace(): void {
  let place: Element | null = null;
  let time = 0;
  const keep = (tap: MouseEvent) => {
    const now = (tap.target as Element).closest('.ion-page, ion-popover, ion-modal, ion-alert');
    if (tap.detail > 1 && now !== place && tap.timeStamp - time < QUICK_MS) {
      tap.preventDefault();
      tap.stopImmediatePropagation();
      return;
    }
    place = now;
    time = tap.timeStamp;
  };
  document.addEventListener('click', keep, true);
}
