const WRITTEN_IN = 'input:not([type=checkbox], [type=radio], [type=range], [type=file]), textarea, [contenteditable]';

/** Whether a phone opens its keyboard for it. */
export const isWrittenIn = (target: EventTarget | null): boolean =>
  target instanceof Element && target.matches(WRITTEN_IN);

/**
 * Brings the field being written in above the phone's keyboard. Where a bar lies over the end of a page, the field's
 * `scroll-margin` says how much room it needs: the browser alone takes a covered field for a visible one.
 */
export function keepFieldInSight(): void {
  const show = () => {
    const field = document.activeElement;
    if (field && isWrittenIn(field)) field.scrollIntoView({ block: 'nearest' });
  };
  // The keyboard makes the window smaller some time after the field got the focus.
  window.addEventListener('resize', show);
  document.addEventListener('focusin', show);
}

/** The Tab key also comes to what stands half beside the screen, as the next photo of a row. Browsers leave it there. */
export function showWhatHasFocus(): void {
  document.addEventListener('keyup', ({ key }) => {
    if (key === 'Tab') document.activeElement?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  });
}
