import { isPhone } from './platform';

/** The version that the phone has installed; empty in a browser, which always runs the newest. */
export async function appVersion(): Promise<string> {
  if (!isPhone()) return '';
  try {
    const { App } = await import('@capacitor/app');
    return (await App.getInfo()).version;
  } catch {
    return '';
  }
}
