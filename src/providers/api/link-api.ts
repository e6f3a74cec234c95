import { inject, Injectable } from '@angular/core';
import type { UrlPreviewResult } from '../../records/media';
import { Api } from './api';

@Injectable({ providedIn: 'root' })
export class LinkApi {
  private readonly api = inject(Api);

  /** What the server found on the page behind an address. */
  preview(url: string): Promise<UrlPreviewResult> {
    return this.api.post('/util/url/preview', { url });
  }
}
