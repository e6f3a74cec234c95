/**
 * Holds what is being read in its place while something above it comes or grows, or below it in a list that is counted from its
 * end. Most browsers do that by themselves; iPhones don't. `entries` selects what is read there. Returns how to end it.
 */
export function keepPlace(scroller: HTMLElement, list: HTMLElement, entries: string): () => void {
  if (CSS.supports('overflow-anchor', 'auto')) return () => undefined;
  const beginning = getComputedStyle(scroller).flexDirection === 'column-reverse' ? 'bottom' : 'top';
  /** Scrolling doesn't change it, nor does the keyboard: only what comes in between. */
  const placeOf = (entry: Element) =>
    entry.getBoundingClientRect().top - scroller.getBoundingClientRect()[beginning] + scroller.scrollTop;
  let read: { entry: Element; place: number } | undefined;
  const keep = () => {
    // Under another page nothing has a size; coming back, everything is where it was.
    if (!scroller.clientHeight) return;
    const moved = read?.entry.isConnected ? placeOf(read.entry) - read.place : 0;
    if (moved && Math.abs(scroller.scrollTop) > 1) scroller.scrollTop += moved;
    const { left, top, width, height } = scroller.getBoundingClientRect();
    const entry = document.elementFromPoint(left + width / 2, top + height / 2)?.closest(entries);
    read = entry ? { entry, place: placeOf(entry) } : undefined;
  };
  const sizes = new ResizeObserver(keep);
  sizes.observe(list);
  scroller.addEventListener('scroll', keep, { passive: true });
  return () => {
    sizes.disconnect();
    scroller.removeEventListener('scroll', keep);
  };
}
