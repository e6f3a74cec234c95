/*
 * Joins the title field of a card to the shared `Composer`, which owns the draft. The prompt, the
 * length left and the mention suggestions are read from it, and a changed title is written back
 * into its draft. Entering the field opens the composer, except while a press of Tab is being
 * handled; changing the title opens it in any case.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { attachOutline } from 'ionicons/icons';
import { AppConfig } from '../../editions/app-config';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { Overlays } from '../../providers/overlays';
import type { LabelName } from '../../text/labels';
import { TOO_LONG } from '../../text/lengths';
import type { Draft } from '../../text/mentions';
import { Icon } from '../layout/icon';
import { AttachmentPicker } from '../media/attachment-picker';
import { MentionField } from '../writing/mention-field';
import type { ComposedKind } from './card-draft';
import { Composer } from './composer';
import type { ComposerVariant } from './composer-variants';

/**
 * The `Record` type demands an entry per `ComposedKind`, so a new kind doesn't compile until it
 * has a prompt here.
 */
const PROMPTS: Record<ComposedKind, LabelName<ComposerVariant['labels']>> = {
  post: 'what_say_you',
  rate: 'ask_for_rating',
  poll: 'run_a_poll',
  ask: 'get_suggestion',
};

/** The card's text. Somebody else's card shows it with the first author's name and can't be edited. */
@Component({
  selector: 'title-field',
  imports: [Icon, MentionField, NgTemplateOutlet],
  templateUrl: './title-field.html',
  styleUrl: './title-field.css',
  host: { '[class.open]': 'composer.isOpen()', '(document:keydown.tab)': 'passBy()' },
})
export class TitleField {
  protected readonly names = controlNames();
  protected readonly composer = inject(Composer);
  private readonly overlays = inject(Overlays);
  private readonly picker = inject(AttachmentPicker);
  /**
   * Fields are set up in order: this one reads `composer`, so it has to stay below it.
   */
  private readonly labels = inject(LanguagesProvider).section(this.composer.variant.labels);

  private isPassing = false;
  protected readonly attachOutline = attachOutline;
  protected readonly prompt = computed(() => this.labels()[PROMPTS[this.composer.prompt()]].trim());
  /**
   * Below zero when the text is too long: with a limit of 100, a text of 103 gives -3. `length`
   * counts UTF-16 units, so one emoji takes two or more.
   */
  protected readonly left = computed(() => AppConfig.cardTitleTextLimit - this.composer.draft().title.text.length);
  protected readonly people = (query: string) => this.composer.people(query);

  /** Who goes on to the feed with the Tab key opens nothing on the way; the first letter does. */
  protected passBy(): void {
    this.isPassing = true;
    // The browser moves the focus after the keydown handlers but before this timer fires, so
    // `enter` still finds the flag set. Without the reset, a later click into the field would open
    // nothing.
    setTimeout(() => (this.isPassing = false));
  }

  protected enter(): void {
    if (!this.isPassing) this.composer.open();
  }

  protected myTitle(title: Draft): void {
    this.composer.open();
    this.composer.draft.update(draft => ({ ...draft, title }));
    // `left` is computed from the draft, so the update has to come first. A text that is too long
    // is kept all the same; the flag on the composer stops the message from coming back with
    // further letters.
    if (this.left() >= 0 || this.composer.isLengthTold) return;
    this.composer.isLengthTold = true;
    void this.overlays.tell(TOO_LONG);
  }

  protected uploadMedia(event: Event): void {
    void this.picker.attach(this.composer, event);
  }
}
