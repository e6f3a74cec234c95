import { inject, Injectable } from '@angular/core';
import { encodePicture, shrinkPicture } from '../device/pictures';
import { Api } from './api';

/** Brings what a member picked to where others can see it. An address counts only after its upload has succeeded. */
@Injectable({ providedIn: 'root' })
export class Uploads {
  private readonly api = inject(Api);

  /** One to ten pictures; answers their addresses in the same order. */
  async photos(pictures: Blob[]): Promise<string[]> {
    const image_data = await Promise.all(pictures.map(async picture => encodePicture(await shrinkPicture(picture))));
    const answer = await this.api.post<{ uploaded_urls: string[] }>(
      '/util/upload/images',
      { image_data },
      { headers: 'none' },
    );
    return answer.uploaded_urls;
  }
}
