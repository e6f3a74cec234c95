import { Injectable, signal } from '@angular/core';
import { AppConfig } from '../editions/app-config';
import type { Language } from '../records/common';
import type { MemberProfile } from '../records/members';
import type { FlashCard } from '../records/prompts';

export interface LanguageEntry {
  name: string;
  value: Language;
}

/** Readers hear of every change, also when the value is the same as before. */
const EVERY_TIME = { equal: () => false };

/**
 * What the whole app shares while it runs. Each field has one owner that writes it, named above its group; everybody else reads.
 * What one page hands to the next is a parameter, not a field here.
 */
@Injectable({ providedIn: 'root' })
export class GlobalStore {
  // Start-up, from the server's configuration
  readonly name = signal<string>(AppConfig.appName);
  readonly isMobileConfig = signal(false);
  readonly android_url = signal('');
  readonly ios_url = signal('');
  readonly shareMessage = signal('');
  readonly show_extra_fields = signal(false);
  readonly multiple_memberships_enabled = signal(false);
  readonly welcome_note = signal(false);

  // StartUp
  /** The first real page stands. */
  readonly started = signal(false);

  // LanguagesProvider
  readonly language = signal<Language>('english');
  readonly native_languages = signal<LanguageEntry[]>([]);
  /** A language was chosen that the server doesn't know of yet. */
  readonly update_language = signal(false);

  // ProfileService; it is read at every return to the feed, and unchanged it redraws none of the cards
  readonly myProfileData = signal<MemberProfile | null>(null, {
    equal: (last, now) => JSON.stringify(last) === JSON.stringify(now),
  });

  // SessionService
  readonly logout = signal(false);
  /** Rises whenever the member puts the mask on or off. */
  readonly identity = signal(0);

  // The action that made the change; lists compare when they appear
  /** Rises whenever the member's tags change. A list keeps the number at which it was read. */
  readonly tagChanges = signal(0);
  readonly isZoneEdited = signal<string | null>(null, EVERY_TIME);
  readonly cardInteracted = signal(false);
  /** A chat was open, and the list of chats may show it as it was before. */
  readonly updateStatus = signal<'update' | null>(null);

  // Home timeline
  readonly deletedFlashcards = signal<FlashCard[]>([]);
  readonly refresher = signal(false);

  /** What one member's pages left for each other means nothing to the next member. */
  forgetMember(): void {
    this.isZoneEdited.set(null);
    this.cardInteracted.set(false);
    this.updateStatus.set(null);
    this.deletedFlashcards.set([]);
    this.refresher.set(false);
  }
}
