import { isPhone } from './platform';

type StoredKey = 'qltkn' | 'userData' | 'userProfile' | 'profileStatus' | 'language' | 'firstRequests';

// On a phone whatever signs the member in lies in the keychain, never in the clear.
const SECRET: ReadonlySet<StoredKey> = new Set(['qltkn', 'userData']);

// The module, never the plug-in itself: a plug-in answers to every name, so a promise would wait for its "then" for ever.
const keychain = () => import('@aparajita/capacitor-secure-storage');

/** iPhones keep the keychain of an app that was deleted: whoever installs it anew isn't the member that was signed in. */
async function leaveNothingBehind(): Promise<void> {
  if (localStorage.length) return;
  const { SecureStorage } = await keychain();
  for (const key of SECRET) await SecureStorage.remove(key);
}

export async function readStored<T>(key: StoredKey): Promise<T | null> {
  try {
    const isSecret = isPhone() && SECRET.has(key);
    if (isSecret) await leaveNothingBehind();
    const text = isSecret
      ? ((await (await keychain()).SecureStorage.get(key)) as string | null)
      : localStorage.getItem(key);
    return text === null ? null : (JSON.parse(text) as T);
  } catch {
    return null;
  }
}

/** The app goes on without what a full phone doesn't keep. */
export async function writeStored(key: StoredKey, value: unknown): Promise<void> {
  const text = JSON.stringify(value);
  try {
    if (isPhone() && SECRET.has(key)) await (await keychain()).SecureStorage.set(key, text);
    else localStorage.setItem(key, text);
  } catch (error) {
    console.warn(`"${key}" could not be stored`, error);
    // The next start would take the former one for it.
    await removeStored(key).catch(() => undefined);
  }
}

export async function removeStored(...keys: StoredKey[]): Promise<void> {
  for (const key of keys) {
    if (isPhone() && SECRET.has(key)) await (await keychain()).SecureStorage.remove(key);
    else localStorage.removeItem(key);
  }
}
