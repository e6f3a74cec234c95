/*
 * Turns a member's choice into uploaded attachments: it gets the files, checks them against the
 * rules of their kind, uploads them and answers with their addresses. Files come with the choice,
 * or else from the camera popover or the recorder. An empty answer means that there is nothing to
 * attach; refusals and failed uploads are thrown for the caller to tell.
 */
import { inject, Injectable, signal } from '@angular/core';
import { MOST_PHOTOS } from '../../device/camera';
import { closeStream, openStream, record } from '../../device/recorder';
import { Refusal } from '../../device/refusal';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ownTexts } from '../../providers/own-texts';
import { Uploads } from '../../providers/uploads';
import type { SentAttachment } from '../../records/media';
import type { Choice } from './attachment-picker';
import { KIND_OF, type PickWay, whyNot } from './media-rules';

// A tap on "Speak" and at once on "Stop" records a click at most.
const SHORTEST_RECORDING_MS = 500;

/** Takes, films or records what the member wants to attach, and uploads it. It is loaded with its first use. */
@Injectable({ providedIn: 'root' })
export class PickedFiles {
  private readonly labels = inject(LanguagesProvider).section('MULTIPLEOPTIONS');
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly ownTexts = ownTexts();
  private readonly uploads = inject(Uploads);

  /** As attachments of a text; none when the member thought better of it. */
  async upload(choice: Choice): Promise<SentAttachment[]> {
    const kind = KIND_OF[choice.way];
    const files = await this.filesOf(choice);
    // The whole pick is checked before the first upload, so one unfit photo among five refuses all
    // five and nothing has been sent.
    for (const file of files) {
      const refusal = whyNot(kind, file);
      if (refusal) throw refusal;
    }
    const [file] = files;
    if (!file) return [];
    const { uploading_your_image, loading } = this.labels();
    switch (kind) {
      case 'image': {
        // Photos beyond the limit are left out, and a toast says so after the rest are uploaded.
        const photos = files.slice(0, MOST_PHOTOS);
        const urls = await this.overlays.during(uploading_your_image, () => this.uploads.photos(photos), null);
        if (photos.length < files.length) void this.overlays.toast(this.ownTexts().most_photos);
        return urls.map(url => ({ type: kind, url, name: 'name_image' }));
      }
      case 'video': {
        const url = await this.uploadVideo(file);
        return url ? [{ type: kind, url, name: 'name_video' }] : [];
      }
      case 'audio': {
        const url = await this.overlays.during(loading, () => this.uploads.recording(file));
        return [{ type: kind, url, name: 'name_audio' }];
      }
      case 'file': {
        const url = await this.overlays.during(loading, () => this.uploads.document(file));
        return [{ type: kind, url, name: file.name }];
      }
    }
  }

  private async filesOf({ way, files }: Choice): Promise<File[]> {
    if (way === 'speak' && !files) return [await this.recordSound()];
    const chosen = files ? await files : await this.useCamera(way);
    if (way === 'shoot' && !chosen.length) throw new Refusal('video_failed');
    return chosen;
  }

  private async useCamera(way: PickWay): Promise<File[]> {
    const taken = await this.navigation.popover('PopupCameraPage', { films: way === 'shoot' });
    // The popover hands a refusal back as its result. Thrown here, it reaches the caller like one
    // from whyNot.
    if (taken instanceof Refusal) throw taken;
    return taken ? [taken] : [];
  }

  private async recordSound(): Promise<File> {
    // Stays outside the try: if no stream opens, there is none to close.
    const stream = await openStream('audio');
    try {
      const began = Date.now();
      const stop = record(stream, 'audio');
      // The recording runs for as long as this popover is open, whichever way it closes.
      await this.navigation.popover('PopupAudioPage');
      const sound = await stop();
      // Too short a recording becomes a file without content: after 300 ms its size is 0, and
      // whyNot then refuses it as no_sound.
      return new File(Date.now() - began < SHORTEST_RECORDING_MS ? [] : [sound], 'recording', { type: sound.type });
    } finally {
      closeStream(stream);
    }
  }

  /** Nothing when the member closed the progress: the upload goes on, but its clip is no longer wanted. */
  private async uploadVideo(clip: File): Promise<string | null> {
    // Written by the upload and read by the popover, which gets the signal itself and so sees each
    // new percentage.
    const uploadProgress = signal(0);
    const upload = this.uploads.video(clip, percent => uploadProgress.set(percent));
    const options = { closesOutside: false };
    const closed = this.navigation.popover('PopupProgressbarPage', { uploadProgress, upload }, options);
    // A failed upload turns into null, so that Promise.all still waits for the popover to close
    // instead of rejecting while it is open.
    const [url, end] = await Promise.all([upload.catch(() => null), closed]);
    // Has to come before the look at the url: a member who closed the progress gets no failure
    // told, even if the upload failed too.
    if (end !== 'ended') return null;
    if (!url) throw new Refusal('video_failed');
    return url;
  }
}
