/*
 * Asks the phone's plug-in or the browser for the position and hands on the `coords` of either
 * answer. Failures of both meet in one catch, which turns a denial into a `Refusal`.
 */
import { Refusal } from './refusal';
import { isPhone } from './platform';

export interface Position {
  latitude: number;
  longitude: number;
}

const DENIED = ['OS-PLUG-GLOC-0003', 'OS-PLUG-GLOC-0007', 'OS-PLUG-GLOC-0009'];

/** A browser waits for ever for a member who doesn't answer its question. */
const PATIENCE_MS = 30_000;

/** Where the phone is, asked once. */
export async function currentPosition(): Promise<Position> {
  try {
    return (await (isPhone() ? onPhone() : inBrowser())).coords;
  } catch (error) {
    const { code } = error as { code?: unknown };
    if (code === GeolocationPositionError.PERMISSION_DENIED || DENIED.includes(String(code))) {
      throw new Refusal('position');
    }
    throw error;
  }
}

const onPhone = async () => (await import('@capacitor/geolocation')).Geolocation.getCurrentPosition();

const inBrowser = () =>
  new Promise<GeolocationPosition>((found, failed) => {
    navigator.geolocation.getCurrentPosition(found, failed);
    // Once the promise is settled, this late `failed` does nothing. Its error has no `code`, so it
    // is thrown on unchanged.
    setTimeout(() => failed(new Error('No answer')), PATIENCE_MS);
  });
