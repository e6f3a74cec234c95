/*
 * Shows one quiz card with its topics in a popup and works on the opener's own state. The input
 * carries a writable signal, not a copy of the entry, so what is picked here is seen at once where
 * the card came from. Closing therefore hands back only how it ended, not the picks.
 */
import { Component, computed, inject, input, signal, type WritableSignal } from '@angular/core';
import { checkmark, closeOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { answerOf, type QuizEntry } from '../../components/prompts/quiz-entry';
import { QuizTopics } from '../../components/prompts/quiz-topics';
import { controlNames } from '../../providers/control-names';
import { closing } from '../../providers/navigation';
import { LanguagesProvider } from '../../providers/languages';

/**
 * A card without topics or picks, which stands in until the input is set. It is one object for
 * every popup, so an entry must be replaced, not altered in place.
 */
const NOTHING: QuizEntry = { id: '', title: '', qcard_type: 'MRQ', topics: [], chosen: [], isAddTopic: false };

/** A quiz card with all its topics. It changes the very card that it was opened from. */
@Component({
  selector: 'page-popup-qcards',
  imports: [Icon, QuizTopics],
  templateUrl: './popup-qcards.page.html',
  styles: `
    .head {
      display: flex;
      align-items: flex-start;
      gap: 8px;
      padding-block: 12px 8px;
      padding-inline: 20px 8px;
    }
    h2 {
      flex: 1;
      min-width: 0;
      padding-top: 10px;
      overflow-wrap: anywhere;
    }
    quiz-topics {
      max-height: min(400px, 55vh);
      padding: 4px 16px 16px;
      overflow-y: auto;
    }
    /* Its room is there from the start: the topics stay where they are while they are picked. */
    .early {
      visibility: hidden;
    }
  `,
})
export class PopupQcardsPage {
  /**
   * Read with two calls: the first gives the signal, the second the entry in it.
   */
  readonly card = input<WritableSignal<QuizEntry>>(signal(NOTHING));

  readonly close = closing<'done' | 'close'>();

  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('POPUPQCARDS');
  protected readonly icons = { checkmark, closeOutline };
  /**
   * Follows both calls, so it is worked out anew when the entry changes and when another signal is
   * passed in.
   */
  protected readonly canAnswer = computed(() => answerOf(this.card()()).length > 0);
}
