import { editionPictures } from '../editions/app-config';
import type { EditionConfig } from '../editions/edition-config';

/** Gives the page what an edition changes in it: its name and its colours. */
export function paintEdition({ accent, appName, colours, pollOptionBgColor }: EditionConfig): void {
  document.title = appName;
  const { style } = document.documentElement;
  for (const ground of ['light', 'dark'] as const) {
    style.setProperty(`--accent-${ground}`, accent[ground]);
    style.setProperty(`--accent-${ground}-rgb`, numbers(accent[ground]));
  }
  style.setProperty('--poll-fill', pollOptionBgColor);
  for (const [token, colour] of Object.entries(colours)) style.setProperty(`--${token}`, colour);
}

/** The browser draws it with the page's own hands, so it comes after what members wait for. */
export function showTabIcon(): void {
  document.querySelector<HTMLLinkElement>('link[rel=icon]')!.href = `${editionPictures}tab-icon.svg`;
}

/** Ionic mixes its own transparent shades from the three numbers. */
function numbers(colour: string): string {
  return [1, 3, 5].map(start => parseInt(colour.slice(start, start + 2), 16)).join(', ');
}
