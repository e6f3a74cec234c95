import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { attachOutline } from 'ionicons/icons';
import { AppConfig } from '../../editions/app-config';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { Overlays } from '../../providers/overlays';
import { TOO_LONG } from '../../text/lengths';
import type { Draft } from '../../text/mentions';
import { Icon } from '../layout/icon';
import { AttachmentPicker } from '../media/attachment-picker';
import { TypedLink } from '../writing/typed-link';
import { MentionField } from '../writing/mention-field';
import type { ComposedKind } from './card-draft';
import { ComposerPage, TITLE } from './composer-page';

const PROMPTS: Record<ComposedKind, string> = {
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
  host: { '[class.open]': 'page.isOpen()' },
})
export class TitleField {
  protected readonly names = controlNames();
  protected readonly page = inject(ComposerPage);
  private readonly overlays = inject(Overlays);
  private readonly picker = inject(AttachmentPicker);
  private readonly typedLink = inject(TypedLink);
  private readonly labels = inject(LanguagesProvider).section(this.page.variant.labels);

  protected readonly attachOutline = attachOutline;
  protected readonly prompt = computed(() => (this.labels()[PROMPTS[this.page.prompt()]] ?? '').trim());
  protected readonly left = computed(() => Number(AppConfig.cardTitleTextLimit) - this.page.draft().title.text.length);
  protected readonly people = (query: string) => this.page.people(query);

  protected myTitle(title: Draft): void {
    this.page.draft.update(draft => ({ ...draft, title }));
    this.typedLink.look(TITLE, title.text);
    if (this.left() >= 0 || this.page.isLengthTold) return;
    this.page.isLengthTold = true;
    void this.overlays.tell(TOO_LONG);
  }

  protected uploadMedia(event: Event): void {
    void this.picker.attach(this.page, event);
  }
}
