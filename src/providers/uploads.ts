import { inject, Injectable } from '@angular/core';
import { AppConfig } from '../editions/app-config';
import { loadPart } from '../device/app-parts';
import { type EncodedPicture, encodePicture, shrinkPicture } from '../device/pictures';
import { connectionBack, isOffline } from '../device/network';
import { platformName } from '../device/platform';
import { Refusal } from '../device/refusal';
import { filmWithoutTraces } from '../device/traces';
import { wait } from '../device/waiting';
import { randomName } from '../text/random-name';
import { Api, serverAddress } from './api/api';
import { failureOf, messageOf } from './api/failure';
import { Line } from './api/line';

const fileStore = () => loadPart(() => import('./file-store'));

const PERSISTENCE_MS = 60_000;
const NEXT_TRY_MS = 1000;
const RECONNECT_TIMEOUT_MS = 10_000;
const FILM_ENDING = /\.(3gp|avi|m4v|mkv|mov|mp4|webm)$/i;

/** Brings what a member picked to where others can see it. An address counts only after its upload has succeeded. */
@Injectable({ providedIn: 'root' })
export class Uploads {
  private readonly api = inject(Api);
  private readonly line = inject(Line);

  /** One to ten pictures; returns their addresses in the same order. */
  async photos(pictures: Blob[]): Promise<string[]> {
    const image_data: EncodedPicture[] = [];
    // One after the other: a small phone has no memory for ten large photos at once.
    for (const picture of pictures) image_data.push(await encodePicture(await small(picture)));
    const upload = () =>
      this.api.post<{ uploaded_urls: string[] }>('/util/upload/images', { image_data }, { headers: 'none' });
    return (await persist(upload)).uploaded_urls;
  }

  async video(clip: File, progress: (percent: number) => void): Promise<string> {
    const { storeFile } = await fileStore();
    // Whoever knows the path of a film or recording can play it, so nobody may guess one. The film's own name stays out
    // of it: everybody would read it, also on what a mask sends.
    const path = `${AppConfig.files.video}${randomName()}${FILM_ENDING.exec(clip.name)?.[0].toLowerCase() ?? ''}`;
    return storeFile(path, await filmWithoutTraces(clip), clip.type, progress);
  }

  async recording(sound: Blob): Promise<string> {
    const { storeFile } = await fileStore();
    const ending = platformName() === 'ios' ? 'm4a' : 'mp3';
    return storeFile(`${AppConfig.files.audio}${randomName()}.${ending}`, sound, 'audio/mpeg');
  }

  document(file: File): Promise<string> {
    return persist(() => this.toOwnAddress(file, { file_type: 'file' }));
  }

  /** One picture by itself. */
  async picture(picture: Blob): Promise<string> {
    const smaller = await small(picture);
    return persist(() => this.toOwnAddress(smaller));
  }

  private async toOwnAddress(file: Blob, kind: { file_type?: 'file' } = {}): Promise<string> {
    const place = await this.api.post<{ upload_url: string; download_url: string }>(
      '/util/upload_url/create',
      { ...kind, content_type: file.type },
      { headers: 'type' },
    );
    const stored = await this.line.send(serverAddress(place.upload_url), {
      method: 'PUT',
      headers: { 'Content-Type': file.type, 'Accept-Language': document.documentElement.lang || 'en' },
      body: file,
    });
    if (!stored?.isOk) throw failureOf(stored);
    return place.download_url;
  }
}

/** What got lost on its way is sent again for a minute, while the server starts anew for example: nobody wants to pick it once more. */
async function persist<T>(upload: () => Promise<T>): Promise<T> {
  const end = Date.now() + PERSISTENCE_MS;
  for (;;) {
    try {
      return await upload();
    } catch (error) {
      if (messageOf(error) || Date.now() > end) throw error;
      await (isOffline() ? connectionBack(RECONNECT_TIMEOUT_MS) : wait(NEXT_TRY_MS));
      if (isOffline()) throw error;
    }
  }
}

async function small(picture: Blob): Promise<Blob> {
  try {
    return await shrinkPicture(picture);
  } catch {
    throw new Refusal('wrong_format');
  }
}
