import { Component, ElementRef, inject, output, signal, type WritableSignal } from '@angular/core';
import { checkmark } from 'ionicons/icons';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Opened } from '../../providers/opened';
import { Overlays } from '../../providers/overlays';
import { PromptApi } from '../../providers/api/prompt-api';
import { focusNext } from '../layout/focus-next';
import { Icon } from '../layout/icon';
import { isOnTop } from '../layout/in-front';
import { answerOf, quizEntry, type QuizEntry } from './quiz-entry';
import { QuizTopics } from './quiz-topics';

/** Short questions about what the member likes; the answers become followed #tags. */
@Component({
  selector: 'quiz-cards',
  imports: [Icon, QuizTopics],
  templateUrl: './quiz-cards.html',
  styles: `
    :host {
      display: block;
    }
    .card {
      display: grid;
      gap: 12px;
    }
    .foot {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-height: 44px;
      margin-block: -4px -8px;
      margin-inline: -16px -8px;
    }
    .done {
      margin-inline-start: auto;
    }
  `,
})
export class QuizCards {
  /** The member follows other #tags than before. */
  readonly answered = output();

  private readonly api = inject(PromptApi);
  private readonly focusNext = focusNext();
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly navigation = inject(Navigation);
  private readonly opened = inject(Opened);
  private readonly overlays = inject(Overlays);
  private readonly store = inject(GlobalStore);
  protected readonly labels = inject(LanguagesProvider).section('TIMELINE');
  protected readonly checkmark = checkmark;
  protected readonly Qcards = signal<readonly WritableSignal<QuizEntry>[]>([]);

  constructor() {
    void this.getQcardsList();
  }

  protected hasMore({ qcard_type, topics, showTopicCount }: QuizEntry): boolean {
    if (showTopicCount === undefined) return false;
    return qcard_type === 'MRQ' ? topics.length > showTopicCount : topics.length >= showTopicCount;
  }

  protected canAnswer(card: QuizEntry): boolean {
    return card.qcard_type === 'MRQ' ? card.chosen.length > 0 : card.isAddTopic;
  }

  /** What is changed there is changed on the card, however it closes. */
  protected async seeAll(card: WritableSignal<QuizEntry>): Promise<void> {
    if ((await this.navigation.popover('PopupQcardsPage', { card })) === 'done') await this.QcardResponse(card);
  }

  protected readonly QcardResponse = once(async (card: WritableSignal<QuizEntry>): Promise<void> => {
    const { id, qcard_type } = card();
    const topics = answerOf(card());
    if (!topics.length) return;
    try {
      await this.overlays.during(this.labels()['updating'], () => this.api.answerQuiz(id, topics));
    } catch {
      // The card stays as it is, to be sent again.
      return;
    }
    this.Qcards.update(cards => cards.filter(other => other !== card));
    this.store.tagChanges.update(count => count + 1);
    this.answered.emit();
    this.focusNext(() => this.host.querySelector('section') ?? this.host.nextElementSibling);
    if (qcard_type === 'BLANK') await this.tagsCategorization(topics);
  });

  /** Asks anew; what the member has answered on a card so far stays there. */
  async getQcardsList(): Promise<void> {
    try {
      const cards = await this.api.quizCards();
      this.Qcards.update(known =>
        cards.map(card => known.find(other => other().id === card.id) ?? signal(quizEntry(card))),
      );
    } catch {
      // A page without questions is whole as well.
    }
  }

  /** Asks where new #tags belong, unless the member is busy by then. */
  private async tagsCategorization(topics: readonly string[]): Promise<void> {
    const isBusy = this.opened.sinceNow();
    try {
      const tags_list = await this.api.unclassified(topics);
      if (tags_list.length && isOnTop(this.host) && !(await isBusy())) {
        await this.navigation.popover('PopupCategorizeHashtagsPage', { tags_list });
      }
    } catch {
      // The Tags tab asks again.
    }
  }
}
