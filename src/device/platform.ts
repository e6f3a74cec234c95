interface Bridge {
  isNativePlatform?(): boolean;
  getPlatform?(): string;
}

// The phone shell puts its bridge on the window before the first script runs; asking it directly keeps the
// plug-in library out of the first screen.
const bridge = (): Bridge | undefined => (globalThis as { Capacitor?: Bridge }).Capacitor;

export const isPhone = (): boolean => bridge()?.isNativePlatform?.() ?? false;

export const platformName = (): 'android' | 'ios' | 'web' =>
  (isPhone() ? (bridge()?.getPlatform?.() as 'android' | 'ios' | undefined) : undefined) ?? 'web';
