import { inject, Injectable } from '@angular/core';
import { platformName } from '../../device/platform';
import type { FlashCard, QuizCard } from '../../records/prompts';
import type { Id } from '../../records/common';
import type { HashtagEntry } from '../../records/hashtags';
import { toBase64 } from '../../text/encode';
import { Api } from './api';

/** What the community asks of the member on the home timeline: flash cards and quiz cards. Names are plain here. */
@Injectable({ providedIn: 'root' })
export class PromptApi {
  private readonly api = inject(Api);

  async flashCards(version: string): Promise<FlashCard[]> {
    const body = { platform: platformName(), ...(version ? { app_version: version } : {}) };
    const answer = await this.api.post<{ cards: FlashCard[] }[]>('/flash_cards/list', body);
    return answer[0]?.cards ?? [];
  }

  /** For good. */
  removeFlashCard(id: Id): Promise<unknown> {
    return this.api.post('/flash/remove/FLASHCARDS', { card_id: id });
  }

  async quizCards(): Promise<QuizCard[]> {
    return (await this.api.post<{ qcards?: QuizCard[] }>('/qcard/list')).qcards ?? [];
  }

  answerQuiz(id: Id, topics: readonly string[]): Promise<unknown> {
    return this.api.post('/qcard/response', { id, hashtags: topics.map(toBase64) });
  }

  /** Those of the topics that belong neither to work nor to life yet. */
  async unclassified(topics: readonly string[]): Promise<HashtagEntry[]> {
    const answer = await this.api.post<{ uncategoriesed_tags?: HashtagEntry[] }>('/qcard/unclassified/topics', {
      topics: topics.map(toBase64),
    });
    return answer.uncategoriesed_tags ?? [];
  }
}
