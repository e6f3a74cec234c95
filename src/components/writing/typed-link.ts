import { inject, Injectable, signal } from '@angular/core';
import { LinkApi } from '../../providers/api/link-api';
import type { LinkPreview, UrlPreviewResult } from '../../records/media';
import { firstLink } from '../../text/links';

/**
 * The preview of a link that is being typed. A page has one for all its text boxes and provides it itself; the box whose text
 * held the last new link shows it.
 */
@Injectable()
export class TypedLink {
  private readonly api = inject(LinkApi);
  private readonly shown = signal<{ box: string; link: string; preview: UrlPreviewResult | null } | null>(null);
  private readonly inText = signal(false);
  private readonly empty = signal(false);

  /** Call it with every change of a box's text. */
  look(box: string, text: string): void {
    const typed = text.trimStart();
    if (this.shown()?.box === box) this.empty.set(!typed);
    if (!typed) return;
    const link = firstLink(typed);
    this.inText.set(!!link);
    if (link && link !== this.shown()?.link) void this.ask(box, link);
  }

  preview(box: string): UrlPreviewResult | null {
    const shown = this.shown();
    return shown?.box === box && this.inText() && !this.empty() ? shown.preview : null;
  }

  /** The link that was found in the text; the preview's own address may be another. */
  address(box: string): string | null {
    const shown = this.shown();
    return shown?.box === box ? shown.link : null;
  }

  /** The box was sent. The same link isn't looked up again for the next text. */
  drop(box: string): void {
    const shown = this.shown();
    if (shown?.box !== box) return;
    this.shown.set({ ...shown, preview: null });
    // A preview still on its way belongs to the text that has gone.
    this.empty.set(true);
  }

  /** Begins anew: the next link is looked up, whichever it is. */
  reset(): void {
    this.shown.set(null);
  }

  private async ask(box: string, link: string): Promise<void> {
    this.shown.set({ box, link, preview: null });
    this.empty.set(false);
    try {
      const preview = await this.api.preview(link);
      this.shown.update(shown => (shown?.box === box && shown.link === link ? { box, link, preview } : shown));
    } catch {
      // Without a preview the link itself says enough.
    }
  }
}

/** As the server will keep it, for an entry that is still on its way. */
export function asLinkPreview({ title, description, image, domain, url }: UrlPreviewResult): LinkPreview {
  return { title, description, image: { url: image }, source: domain, url };
}
