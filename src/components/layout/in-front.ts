// For whoever asks at one moment. What a page does when it comes to the front, or leaves it, stands in its `PageHooks`.

/** Ionic marks so a page that isn't shown, and the tabs mark theirs alike. */
const HIDDEN = '.ion-page-hidden';

/** No other page or tab stands there in its place; a dialog may lie over it. */
export function isOnTop(element: Element): boolean {
  return element.isConnected && !element.closest(`${HIDDEN}, ion-nav > :not(:last-child)`);
}

/** The member looks at it: not at another tab, a dialog or a page opened since. */
export function isInFront(element: Element): boolean {
  return isOnTop(element) && !element.closest('[aria-hidden="true"]');
}
