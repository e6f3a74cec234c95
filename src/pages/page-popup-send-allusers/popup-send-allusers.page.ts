/*
 * Names the topics whose followers would be reached and asks for a yes before anything is sent.
 * Two lists of topics are joined into one; the first few become chips and the rest are only
 * counted. The sending itself is the opener's task, once it gets 'send' back.
 */
import { Component, computed, inject, input } from '@angular/core';
import { LanguagesProvider } from '../../providers/languages';
import { closing } from '../../providers/navigation';
import { ownTexts, spoken } from '../../providers/own-texts';

/**
 * With five topics, two are named and the last chip says +3. With exactly two there is no such
 * chip.
 */
const FIRST = 2;

/** Asks whether something shall really go to everybody who follows its topics. */
@Component({
  selector: 'page-popup-send-allusers',
  template: `
    <h2 class="popover-title">
      {{ labels()['sending_to_all_users'] }}
      {{ labels()['who_follow'] }}
    </h2>
    <div class="chips">
      @for (topic of selectedTopics().slice(0, first); track $index) {
        <span class="chip" dir="auto">#{{ topic }}</span>
      }
      @if (selectedTopics().length > first) {
        <span class="chip">+{{ selectedTopics().length - first }} {{ others() }}</span>
      }
    </div>
    <div class="popover-foot">
      <button type="button" class="button text" (click)="close()">{{ texts().cancel }}</button>
      <button type="button" class="button" (click)="close('send')">{{ texts().send }}</button>
    </div>
  `,
  styles: `
    .chips {
      padding: 16px 20px;
    }
  `,
})
export class PopupSendAllusersPage {
  /** As they were typed, with a "#" or another sign in front. */
  readonly inputTopics = input<readonly string[]>([]);
  /**
   * These come without a sign and are taken whole: '#1' would show as '##1'.
   */
  readonly topics = input<readonly string[]>([]);
  readonly close = closing<'send'>();

  protected readonly first = FIRST;
  protected readonly labels = inject(LanguagesProvider).section('SENDTOALLUSERS');
  protected readonly texts = ownTexts();
  protected readonly others = spoken({ english: 'Others', hindi: 'और' });
  /**
   * The first character is cut off whatever it is, as the template puts its own "#" in front:
   * '*milk' becomes 'milk' and shows as '#milk'. Typed topics come first, so they are the first to
   * be named. Duplicates stay and count.
   */
  protected readonly selectedTopics = computed(() => [
    ...this.inputTopics().map(topic => topic.slice(1)),
    ...this.topics(),
  ]);
}
