/** An address that may be opened: web pages only, so that no text can run a script or reach another app. */
export function webAddress(text?: string): string | null {
  const address = text?.trim().split(/\s/)[0] ?? '';
  const full = /^www\./i.test(address) ? 'http://' + address : address;
  return /^https?:\/\//i.test(full) && URL.canParse(full) ? full : null;
}
