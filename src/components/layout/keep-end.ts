/** So near to the end, one line of text at most is missing. */
const LINE = 24;

/**
 * Whoever reads the end of a list goes on reading there, whatever comes at the end, and also when the keyboard takes half of the room.
 * Who has scrolled up stays where they are. Returns how to end it.
 */
export function keepEnd(scroller: HTMLElement, list: HTMLElement): () => void {
  let isAtEnd = true;
  let place = 0;
  const follow = () => {
    const { clientHeight, scrollHeight, scrollTop } = scroller;
    // Under another page nothing has a size; coming back, everything is where it was.
    if (!clientHeight) return;
    // What has just come moves the end away, but not the member.
    if (!isAtEnd || scrollTop < place) isAtEnd = scrollHeight - clientHeight - scrollTop < LINE;
    place = scrollTop;
  };
  const sizes = new ResizeObserver(() => {
    if (isAtEnd && scroller.clientHeight) scroller.scrollTop = scroller.scrollHeight;
  });
  sizes.observe(scroller);
  sizes.observe(list);
  scroller.addEventListener('scroll', follow, { passive: true });
  return () => {
    sizes.disconnect();
    scroller.removeEventListener('scroll', follow);
  };
}
