import { inject, Injectable, signal } from '@angular/core';
import { wait } from '../../device/waiting';
import { messageOf } from '../../providers/api/api';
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

  /**
   * Call it with every change of a box's text. A new link is looked up once it has rested for `pause` milliseconds. Returns what the
   * server says against it, if anything.
   */
  async look(box: string, text: string, pause = 0): Promise<string> {
    const typed = text.trimStart();
    if (this.shown()?.box === box) this.empty.set(!typed);
    if (!typed) return '';
    const link = firstLink(typed);
    this.inText.set(!!link);
    return link && link !== this.shown()?.link ? this.ask(box, link, pause) : '';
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
  }

  /** Begins anew: the next link is looked up, whichever it is. */
  reset(): void {
    this.shown.set(null);
  }

  private async ask(box: string, link: string, pause: number): Promise<string> {
    const asked = { box, link, preview: null };
    this.shown.set(asked);
    this.empty.set(false);
    // Another link was typed meanwhile, or this one was sent.
    const isOver = () => this.shown() !== asked;
    if (pause) await wait(pause);
    if (isOver()) return '';
    try {
      const preview = await this.api.preview(link);
      if (!isOver()) this.shown.set({ ...asked, preview });
      return '';
    } catch (error) {
      // Without a preview the link itself says enough.
      return isOver() ? '' : messageOf(error);
    }
  }
}

/** As the server will keep it, for an entry that is still on its way. */
export function asLinkPreview({ title, description, image, domain, url }: UrlPreviewResult): LinkPreview {
  return { title, description, image: { url: image }, source: domain, url };
}
