/*
 * Edits the answers on one quiz card. The entry lives in the two-way `card` model; naming,
 * removing and marking replace it with what a function from quiz-entry returns, and the visible
 * topics are computed from it. Typed text comes in while typing or with Enter, and both ways end
 * in `add`.
 */
import { Component, computed, type ElementRef, input, model, viewChild } from '@angular/core';
import { close } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { focusNext } from '../layout/focus-next';
import { Icon } from '../layout/icon';
import { completedTopic, enteredTopic, marked, type QuizEntry, withoutTopic, withTopic } from './quiz-entry';

/** The answers of a quiz card: topics that the member names, or offered ones to choose from. */
@Component({
  selector: 'quiz-topics',
  imports: [Icon],
  templateUrl: './quiz-topics.html',
  styles: `
    :host {
      display: grid;
      gap: 8px;
    }
    .named {
      padding-block: 0;
      padding-inline-end: 0;
    }
    .remove {
      position: relative;
      display: grid;
      place-items: center;
      width: 32px;
      height: 33px;
      margin-inline-start: -8px;
    }
    .remove::after {
      position: absolute;
      inset: -6px;
      content: '';
    }
  `,
})
export class QuizTopics {
  readonly card = model.required<QuizEntry>();
  readonly placeholder = input('');
  /** Shows the topics that don't fit on the card too, and takes a new one by Enter alone. */
  readonly all = input(false);

  protected readonly names = controlNames();
  private readonly focusNext = focusNext();
  private readonly field = viewChild<ElementRef<HTMLElement>>('field');
  protected readonly closeIcon = close;
  protected readonly shown = computed(() => {
    const { topics, showTopicCount } = this.card();
    // Without a count `slice` runs to the end and shows all topics; a count of 2 shows those at
    // index 0 and 1.
    return this.all() ? topics : topics.slice(0, showTopicCount);
  });

  protected listenQcardInput(field: HTMLInputElement): void {
    // An empty completion is still not null, so the test is against null and not for truth.
    const topic = this.all() ? null : completedTopic(field.value);
    if (topic !== null) this.add(topic, field);
  }

  protected enterTopic(field: HTMLInputElement): void {
    if (field.value) this.add(enteredTopic(field.value), field);
  }

  protected deleteTopicFromQcard(topic: string): void {
    this.card.update(card => withoutTopic(card, topic));
    // The pressed control goes away with its topic, so the focus needs a new place; `field` is
    // undefined where the template has no such element.
    this.focusNext(() => this.field()?.nativeElement);
  }

  protected markFollow(topic: string): void {
    this.card.update(card => marked(card, topic));
  }

  private add(topic: string, field: HTMLInputElement): void {
    this.card.update(card => withTopic(card, topic));
    // Emptied even if `withTopic` refuses the topic as a duplicate or too short. Setting the value
    // from code fires no input event, so `listenQcardInput` doesn't run again.
    field.value = '';
  }
}
