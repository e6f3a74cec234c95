import { inject, Injectable } from '@angular/core';
import { appVersion } from '../../device/app-version';
import { platformName } from '../../device/platform';
import type { FlashCard, QuizCard } from '../../records/prompts';
import type { Id } from '../../records/common';
import type { HashtagEntry } from '../../records/hashtags';
import { toBase64 } from '../../text/encode';
import { Api } from './api';
import { MemberState } from '../member-state';

/** What the community asks of the member on the home timeline: flash cards and quiz cards. Names are plain here. */
@Injectable({ providedIn: 'root' })
export class PromptApi {
  private readonly api = inject(Api);
  private early: Partial<{ flash: Promise<FlashCard[]>; quiz: Promise<QuizCard[]> }> = {};

  constructor() {
    inject(MemberState).onDrop(() => (this.early = {}));
  }

  /** Asks while the app is still starting; the first home timeline takes the answers. */
  async prepare(): Promise<void> {
    const early = { flash: this.flashCards(), quiz: this.quizCards() };
    this.early = early;
    await Promise.allSettled(Object.values(early));
  }

  async flashCards(): Promise<FlashCard[]> {
    const { flash } = this.early;
    delete this.early.flash;
    if (flash) return flash;
    const version = await appVersion();
    const body = { platform: platformName(), ...(version ? { app_version: version } : {}) };
    const answer = await this.api.post<{ cards: FlashCard[] }[]>('/flash_cards/list', body);
    return answer[0]?.cards ?? [];
  }

  /** For good. */
  removeFlashCard(id: Id): Promise<unknown> {
    return this.api.post('/flash/remove/FLASHCARDS', { card_id: id });
  }

  async quizCards(): Promise<QuizCard[]> {
    const { quiz } = this.early;
    delete this.early.quiz;
    if (quiz) return quiz;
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
