import type { MediaResult } from '@capacitor/camera';
import { Refusal } from './refusal';
import { chooseFiles } from './choose-files';
import { isPhone } from './platform';

export const MOST_PHOTOS = 10;
const DENIED: Record<string, Refusal> = {
  'OS-PLUG-CAMR-0003': new Refusal('camera'),
  'OS-PLUG-CAMR-0005': new Refusal('photos'),
};
const CANCELLED = ['OS-PLUG-CAMR-0006', 'OS-PLUG-CAMR-0017', 'OS-PLUG-CAMR-0020'];

/** Photos from the gallery. A browser lets the member choose more than a phone does. */
export async function choosePhotos(most = MOST_PHOTOS): Promise<File[]> {
  if (!isPhone()) return chooseFiles({ accept: 'image/*', several: most > 1 });
  const options = { allowMultipleSelection: most > 1, limit: most };
  return onPhone(async camera => (await camera.chooseFromGallery(options)).results);
}

/** Whether there is a camera app to ask. Without one, the app shows what the camera sees itself. */
export function hasCameraApp(): boolean {
  // A browser without a secure connection gives no page the camera, but still its file chooser.
  return isPhone() || matchMedia('(hover: none) and (pointer: coarse)').matches || !navigator.mediaDevices;
}

/** One photo from the camera app; an empty list when the member took none. */
export function takePhoto(): Promise<File[]> {
  if (!isPhone()) return chooseFiles({ accept: 'image/*', capture: true });
  return onPhone(async camera => [await camera.takePhoto({ quality: 85 })]);
}

export function filmVideo(): Promise<File[]> {
  if (!isPhone()) return chooseFiles({ accept: 'video/*', capture: true });
  return onPhone(async camera => [await camera.recordVideo({ isPersistent: false })]);
}

type CameraPlugin = (typeof import('@capacitor/camera'))['Camera'];

async function onPhone(ask: (camera: CameraPlugin) => Promise<MediaResult[]>): Promise<File[]> {
  const { Camera } = await import('@capacitor/camera');
  try {
    return await Promise.all((await ask(Camera)).map(readMedia));
  } catch (error) {
    const { code = '' } = error as { code?: string };
    if (CANCELLED.includes(code)) return [];
    throw DENIED[code] ?? error;
  }
}

async function readMedia({ webPath = '' }: MediaResult): Promise<File> {
  const bytes = await (await fetch(webPath)).blob();
  return new File([bytes], webPath.slice(webPath.lastIndexOf('/') + 1), { type: bytes.type });
}
