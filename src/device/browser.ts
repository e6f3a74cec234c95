import { isPhone } from './platform';

/** Opens an address outside the app's own pages: a tab in a browser, on a phone the in-app or the system browser. */
export async function openBrowser(address: string, where: 'in-app' | 'system' = 'in-app'): Promise<void> {
  if (isPhone() && where === 'in-app') {
    const { Browser } = await import('@capacitor/browser');
    await Browser.open({ url: address });
  } else {
    window.open(address, '_blank', 'noopener');
  }
}
