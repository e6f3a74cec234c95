import { inject } from '@angular/core';
import { copyText } from '../../device/clipboard';
import { Overlays } from '../../providers/overlays';
import { desChange } from '../../text/mentions';

/** Copies what somebody has written, in plain words, and says so with `copied`. `isPressed`: the finger may still rest on it. */
export function copying(): (written: string, copied: string, isPressed?: boolean) => Promise<void> {
  const overlays = inject(Overlays);
  return async (written, copied, isPressed) => {
    const words = desChange(written).trim();
    if (!words) return;
    try {
      await copyText(words, isPressed);
      await overlays.toast(copied, { duration: 1000 });
    } catch (error) {
      await overlays.tellFailure(error);
    }
  };
}
