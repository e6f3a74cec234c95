import { isPhone, platformName } from './platform';

/** What surrounds the app on a phone: a black status bar, the back key, and text sizes that are the app's own. */
export async function preparePhoneFrame(): Promise<void> {
  if (!isPhone()) return;
  const [{ App }, { StatusBar, Style }, { TextZoom }] = await Promise.all([
    import('@capacitor/app'),
    import('@capacitor/status-bar'),
    import('@capacitor/text-zoom'),
  ]);
  // Newer Androids let the page reach behind clock and battery and leave their ground to it.
  document.documentElement.classList.toggle('draws-status-bar', platformName() === 'android');
  // Somebody must listen, or the phone shell handles the back key itself and the page never hears of it.
  void App.addListener('backButton', () => undefined);
  const steps = [
    () => StatusBar.show(),
    () => StatusBar.setOverlaysWebView({ overlay: false }),
    () => StatusBar.setBackgroundColor({ color: '#000000' }),
    () => StatusBar.setStyle({ style: Style.Dark }),
    () => TextZoom.set({ value: 1 }),
  ];
  // Each platform lacks one or the other.
  await Promise.allSettled(steps.map(async step => step()));
}

/** The phone shows the launch picture until the app has something to show. */
export async function endLaunchPicture(): Promise<void> {
  if (isPhone()) await (await import('@capacitor/splash-screen')).SplashScreen.hide();
}
