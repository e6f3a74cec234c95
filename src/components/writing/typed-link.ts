import { inject, Injectable, signal } from '@angular/core';
import { wait } from '../../device/waiting';
import { isRefusal, messageOf } from '../../providers/api/failure';
import { LinkApi } from '../../providers/api/link-api';
import type { LinkPreview, UrlPreviewResult } from '../../records/media';
import { firstLink } from '../../text/links';

/** The previews of links that are being typed. A page has one for all its text boxes and provides it itself. */
@Injectable()
export class TypedLink {
  private readonly api = inject(LinkApi);
  private readonly previews = signal<ReadonlyMap<string, UrlPreviewResult>>(new Map());
  /** On one page no link is looked up twice, unless the answer got lost. */
  private readonly asked = new Set<string>();

  /** Of the first link in a text, as soon as it has come. */
  preview(text: string): UrlPreviewResult | null {
    return this.previews().get(firstLink(text) ?? '') ?? null;
  }

  /**
   * Call it with every change of a box's text. A new link is looked up once it has rested there for `pause` milliseconds. Returns
   * what the server says against it, if anything, and if it still stands there.
   */
  async look(text: () => string, pause = 0): Promise<string> {
    const link = firstLink(text());
    if (!link) return '';
    const isThere = () => firstLink(text()) === link;
    if (pause) await wait(pause);
    if (!isThere() || this.asked.has(link)) return '';
    this.asked.add(link);
    try {
      const preview = await this.api.preview(link);
      this.previews.update(previews => new Map(previews).set(link, preview));
      return '';
    } catch (error) {
      // Without a preview the link itself says enough, and a lost connection is told where something is sent.
      if (isRefusal(error)) return isThere() ? messageOf(error) : '';
      this.asked.delete(link);
      return '';
    }
  }
}

/** As the server will keep it, for an entry that is still on its way. */
export function asLinkPreview({ title, description, image, domain, url }: UrlPreviewResult): LinkPreview {
  return { title, description, image: { url: image }, source: domain, url };
}
