/**
 * Holds what is being read in its place while something above it comes or grows, or below it in a list that is counted from its
 * end. Most browsers do that by themselves; iPhones don't. `entries` selects what is read there. Returns how to end it.
 */
export function keepPlace(scroller: HTMLElement, list: HTMLElement, entries: string): () => void {
  if (CSS.supports('overflow-anchor', 'auto')) return () => undefined;
  let read: { entry: Element; top: number } | undefined;
  const note = () => {
    const { left, top, width, height } = scroller.getBoundingClientRect();
    const entry = document.elementFromPoint(left + width / 2, top + height / 2)?.closest(entries);
    read = entry ? { entry, top: entry.getBoundingClientRect().top } : undefined;
  };
  const sizes = new ResizeObserver(() => {
    // Under another page nothing has a size; coming back, everything is where it was.
    if (!scroller.clientHeight) return;
    if (read?.entry.isConnected && Math.abs(scroller.scrollTop) > 1) {
      scroller.scrollTop += read.entry.getBoundingClientRect().top - read.top;
    }
    note();
  });
  sizes.observe(list);
  scroller.addEventListener('scroll', note, { passive: true });
  return () => {
    sizes.disconnect();
    scroller.removeEventListener('scroll', note);
  };
}
