/*
 * Loads a card into two text fields and sends the edited title and description back. The card
 * comes from the local store if it is there, otherwise from the server; its texts are converted
 * for editing and converted back by `sentForm` when sent. Its type decides which fields apply, and
 * its zone is passed on when people are looked up for a mention. Saving checks the lengths first
 * and closes the popup after the server has accepted the change.
 */
import { Component, computed, inject, input, type OnInit, signal } from '@angular/core';
import { closeOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { mentionable } from '../../components/members/mentionable';
import { MentionField } from '../../components/writing/mention-field';
import { controlNames } from '../../providers/control-names';
import { closing } from '../../providers/navigation';
import { CardApi } from '../../providers/api/card-api';
import { CardStore } from '../../providers/card-store';
import { LanguagesProvider } from '../../providers/languages';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import type { Story } from '../../records/card';
import { LONGEST, refusalOf } from '../../text/lengths';
import { convertIdToText, NO_TEXT, sentForm } from '../../text/mentions';

/**
 * Feeds the counters of characters left; whether a text is refused is decided by `LONGEST.card` in
 * `updateCard`.
 */
const LIMITS = { title: 200, description: 2000 };

/** Changes title and description of an own card. */
@Component({
  selector: 'page-popup-edit-card',
  imports: [Icon, MentionField],
  templateUrl: './popup-edit-card.page.html',
  styleUrl: './popup-edit-card.page.css',
})
export class PopupEditCardPage implements OnInit {
  readonly storyId = input('');

  readonly close = closing<'update_card'>();

  private readonly api = inject(CardApi);
  private readonly cards = inject(CardStore);
  private readonly overlays = inject(Overlays);
  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('POPUPEDITCARD');
  protected readonly closeOutline = closeOutline;

  protected readonly story = signal<Story | null>(null);
  protected readonly cardTitle = signal(NO_TEXT);
  protected readonly cardDescription = signal(NO_TEXT);
  /**
   * A 'Story.Article' has neither field, a 'Story.Discover' just the title, and other types have
   * both. Until the card has come its type is undefined, which also gives both.
   */
  protected readonly has = computed(() => {
    const type = this.story()?.type;
    const title = type !== 'Story.Article';
    return { title, description: title && type !== 'Story.Discover' };
  });
  /**
   * With 190 characters 10 are left; with 205 the counter stays at 0 instead of going negative.
   */
  protected readonly titleLeft = computed(() => Math.max(0, LIMITS.title - this.cardTitle().text.length));
  protected readonly descriptionLeft = computed(() =>
    Math.max(0, LIMITS.description - this.cardDescription().text.length),
  );

  private readonly mentionable = mentionable();
  /**
   * The zone is read at each query, so a lookup made after loading uses the card's zone.
   */
  protected readonly people = (query: string) => this.mentionable(query, this.story()?.zone?.id);

  async ngOnInit(): Promise<void> {
    try {
      // Known from the list in which it was tapped: on a slow line nobody types into fields that are filled later.
      const { feed } = this.cards.get(this.storyId())() ?? (await this.api.card(this.storyId()));
      this.cardTitle.set(convertIdToText(feed.title));
      this.cardDescription.set(convertIdToText(feed.description));
      this.story.set(feed);
    } catch {
      // Nothing to change without the card: its button stays off.
    }
  }

  protected readonly updateCard = once(async () => {
    const [title, description] = [this.cardTitle(), this.cardDescription()];
    // The description is checked once the title has passed, so the member hears of one problem at
    // a time.
    const refusal = refusalOf(title, LONGEST.card) ?? refusalOf(description, LONGEST.card);
    const frame = { title: this.labels()['oops'], ok: this.labels()['OK'] };
    if (refusal) return this.overlays.tell(refusal, frame);
    try {
      // Both texts are sent, even if just one was changed. They are trimmed after the conversion,
      // so the spaces at the ends go in the form the server gets.
      const { message } = await this.api.edit(this.storyId(), sentForm(title).trim(), sentForm(description).trim());
      // Closes before the toast, which then shows the server's message over the page beneath.
      await this.close('update_card');
      await this.overlays.toast(message, { duration: 1000 });
    } catch (error) {
      // The popup stays open with what was written, so that nothing has to be typed again.
      await this.overlays.tellFailure(error, frame);
    }
  });
}
