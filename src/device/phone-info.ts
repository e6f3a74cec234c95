import { isPhone } from './platform';

/** What kind of phone this is, as the server names it. */
interface PhoneInfo {
  /** The version of the web view in which the app runs. */
  device: string;
  model: string;
  uuid: string;
  /** Of the operating system. */
  version: string;
  manifacturer: string;
}

/** Nothing in a browser, or when the phone doesn't tell. */
export async function phoneInfo(): Promise<PhoneInfo | undefined> {
  if (!isPhone()) return undefined;
  try {
    const { Device } = await import('@capacitor/device');
    const [info, { identifier }] = await Promise.all([Device.getInfo(), Device.getId()]);
    const { webViewVersion: device, model, osVersion: version, manufacturer: manifacturer } = info;
    return { device, model, uuid: identifier, version, manifacturer };
  } catch {
    return undefined;
  }
}
