import { platformName } from './platform';

/** Sends the app to the background. Only Android knows that; elsewhere nothing happens. */
export async function minimise(): Promise<void> {
  if (platformName() !== 'android') return;
  const { App } = await import('@capacitor/app');
  await App.minimizeApp();
}
