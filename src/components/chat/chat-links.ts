/*
 * Decides what a tap on a chat message opens, from the links in its text and from its link
 * preview. Streams and meeting links are tried first and handled inside the app; failing those,
 * the preview's address or the first link in the text is opened. The two public ways in differ in
 * how they use the preview, and openPreview skips the search altogether. No state is kept between
 * calls.
 */
import { inject, Injectable } from '@angular/core';
import { AppConfig } from '../../editions/app-config';
import { ChatApi } from '../../providers/api/chat-api';
import { serverAddress } from '../../providers/api/api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { openAddress } from '../../providers/open-address';
import { Overlays } from '../../providers/overlays';
import type { ChatMessage } from '../../records/chats';
import { segments } from '../../text/mentions';

/** What a message between two opens: a meeting, a stream, the page behind a link. */
@Injectable({ providedIn: 'root' })
export class ChatLinks {
  private readonly api = inject(ChatApi);
  private readonly labels = inject(LanguagesProvider).section('MESSAGES');
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);

  /** A tap on the text itself. */
  async openUrl(message: ChatMessage): Promise<void> {
    const { link_preview: preview } = message;
    // A preview without an address stops here, so the links in the text are not tried.
    if (preview && !preview.url) return openAddress(null);
    // Comes before the preview's address, since a stream or a meeting would otherwise open as a
    // plain page.
    if (await this.openSpecial(message)) return;
    if (preview) return openAddress(preview.url);
    return this.openFirst(message);
  }

  /** A tap on the card of a link, or beside everything that a message shows. */
  async viewChat(message: ChatMessage): Promise<void> {
    if (!(await this.openSpecial(message))) await this.openFirst(message);
  }

  /** The page behind the link of a message, if it has one. */
  async openPreview({ link_preview }: ChatMessage): Promise<void> {
    if (link_preview) await openAddress(link_preview.url, 'system');
  }

  private async openFirst({ message }: ChatMessage): Promise<void> {
    const [address] = addressesIn(message);
    if (address) await openAddress(address, 'system');
  }

  private async openSpecial({ message, link_preview }: ChatMessage): Promise<boolean> {
    const prefix = serverAddress(AppConfig.meetingPrefix);
    // Links are tried in the order of the text, and the first stream or complete meeting link ends
    // the search.
    for (const address of addressesIn(message)) {
      if (address.includes('.m3u8')) {
        void this.navigation.push('PlayVideoPage', { url: address });
        return true;
      }
      // The prefix followed by '12?pwd=ab' gives id '12' and password 'ab'. Without '?pwd=' the
      // password is undefined, and an address with another prefix gives an empty list; both go on
      // to the next link.
      const [id, password] = address.startsWith(prefix) ? address.slice(prefix.length).split('?pwd=') : [];
      if (!id || !password) continue;
      await this.join(id, link_preview?.url);
      // True even when the join opened nothing, so that the callers don't open the same link as an
      // ordinary page.
      return true;
    }
    return false;
  }

  private async join(meeting: string, url: string | null | undefined): Promise<void> {
    // Taken before the request and asked after it, so an answer that is no longer awaited neither
    // shows a message nor opens a page.
    const isAwaited = this.navigation.awaited();
    let state: string;
    try {
      state = await this.api.meeting(meeting);
    } catch {
      return;
    }
    if (!(await isAwaited())) return;
    const { alert: title, Ok: ok } = this.labels();
    // Any state but 'Active' is itself the text shown. An active meeting opens through the
    // preview's url, and without one nothing opens.
    if (state !== 'Active') await this.overlays.tell(state, { title, ok });
    else if (url) await openAddress(url, 'system');
  }
}

/**
 * Parts that aren't links give an empty list, which flatMap drops, so the addresses stay in the
 * order of the text.
 */
function addressesIn(text: string): string[] {
  return segments(text).flatMap(part => (part.kind === 'link' ? part.href : []));
}
