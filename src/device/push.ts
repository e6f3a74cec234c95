import type { PushMessage } from '../records/notifications';
import { isPhone } from './platform';

// The module, never the plug-in itself: see storage.ts.
const service = () => import('@capacitor-firebase/messaging');

/** Asks once whether the phone may show notifications; the answer is the phone's to keep. */
export async function askForPush(): Promise<void> {
  if (!isPhone()) return;
  try {
    const { receive } = await (await service()).FirebaseMessaging.requestPermissions();
    console.info(`Permission was : ${receive}`);
  } catch (error) {
    console.warn('Push permission could not be asked for', error);
  }
}

/** Where the push service finds this phone; "" where there is none. */
export async function pushToken(): Promise<string> {
  if (!isPhone()) return '';
  try {
    return (await (await service()).FirebaseMessaging.getToken()).token;
  } catch {
    return '';
  }
}

/** Hands over every push message: those that come while the app is open, and those that the member taps. */
export async function onPushMessage(heard: (message: PushMessage) => void): Promise<void> {
  if (!isPhone()) return;
  const { FirebaseMessaging: push } = await service();
  const hand = (data: unknown, tap: boolean) => heard({ ...(data as PushMessage), tap });
  await push.addListener('notificationReceived', ({ notification }) => hand(notification.data, false));
  await push.addListener('notificationActionPerformed', ({ notification }) => hand(notification.data, true));
}
