/** For comparing and searching: in small letters, and with one coding for each letter. Many of Hindi have two that look alike. */
export function folded(text: string): string {
  return text.normalize('NFC').toLowerCase();
}
