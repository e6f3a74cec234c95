/*
 * Shows how many tags the member follows and a bar for the growth of the network, all of it inside
 * one button. The numbers come from the shared own profile, so they change when that record is
 * loaded anew. The component emits a tap and leaves it to the parent where that leads.
 */
import { Component, computed, inject, output } from '@angular/core';
import { arrowForwardCircleOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { LanguagesProvider } from '../../providers/languages';
import { spoken } from '../../providers/own-texts';
import { ProfileService } from '../../providers/profile';

/** How far the member's #tags reach, and the way to more of them. */
@Component({
  selector: 'tag-network',
  imports: [Icon],
  host: { class: 'card' },
  template: `
    <button type="button" (click)="tapped.emit()">
      <span class="words">
        <strong>{{ labels()['follow_more'] }}<br />{{ labels()['get_more'] }}</strong>
        <span class="second">
          {{ labels()['following'] }} {{ me()?.count_following_tags }}
          {{ me()?.count_following_tags === 1 ? single() : labels()['tag_network'] }}
        </span>
        <span class="reach"><span [style.width.%]="percent()"></span></span>
      </span>
      <app-icon class="way" [icon]="arrowForwardCircleOutline" aria-hidden="true" />
    </button>
  `,
  styles: `
    :host {
      display: block;
      padding: 0;
    }
    button {
      display: flex;
      align-items: center;
      gap: 16px;
      width: 100%;
      padding: 16px;
    }
    .words {
      display: grid;
      flex: 1;
      gap: 4px;
    }
    strong {
      color: var(--follow);
      font: var(--type-strong);
    }
    .reach {
      height: 8px;
      border-radius: 4px;
      background: var(--line);
      overflow: hidden;

      span {
        display: block;
        height: 100%;
        border-radius: 4px;
        background: var(--accent);
      }
    }
    app-icon {
      color: var(--accent);
      font-size: 24px;
    }
  `,
})
export class TagNetwork {
  readonly tapped = output();

  /**
   * There may be no record yet; the template then draws the words without a count.
   */
  protected readonly me = inject(ProfileService).me;
  protected readonly labels = inject(LanguagesProvider).section('YOURPROFILE');
  /**
   * Used for a count of exactly 1. Other counts, 0 among them, take the tag_network label.
   */
  protected readonly single = spoken({ english: 'Tag Network...', hindi: 'टैग नेटवर्क...' });
  protected readonly arrowForwardCircleOutline = arrowForwardCircleOutline;
  /**
   * Used as a width in percent, so it is held between 0 and 100: a growth_network of 130 fills the
   * bar, -5 leaves it empty, and so does a missing value.
   */
  protected readonly percent = computed(() => Math.min(100, Math.max(0, this.me()?.growth_network ?? 0)));
}
