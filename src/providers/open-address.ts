import { AppConfig } from '../editions/app-config';
import { openBrowser } from '../device/browser';
import { webAddress } from '../text/web-address';
import { serverAddress } from './api/api';

/** Opens an address that members or the server named. A missing one opens the edition's web site, an unsafe one nothing. */
export async function openAddress(
  address: string | null | undefined,
  where: 'in-app' | 'system' = 'in-app',
): Promise<void> {
  const safe = webAddress(serverAddress(address || AppConfig.websiteUrl));
  if (safe) await openBrowser(safe, where);
}
