/*
 * Shows the text just written and lets the member decide how it is posted. It sends nothing: each
 * of its three buttons closes the popup with a different word, and the opener acts on that word. A
 * long text scrolls within its own area, so that the two buttons below it stay in reach.
 */
import { Component, inject, input } from '@angular/core';
import { closeOutline } from 'ionicons/icons';
import { CardText } from '../../components/writing/card-text';
import { Icon } from '../../components/layout/icon';
import { controlNames } from '../../providers/control-names';
import { closing } from '../../providers/navigation';
import { LanguagesProvider } from '../../providers/languages';

/** What was written under a question: one more answer to vote for, or only a comment? */
@Component({
  selector: 'page-popup-post_recOption',
  imports: [CardText, Icon],
  template: `
    <button type="button" class="icon-button" [attr.aria-label]="names().close" (click)="close('close')">
      <app-icon [icon]="closeOutline" aria-hidden="true" />
    </button>
    <h2 class="popover-title">{{ labels()['you_wrote'] }}</h2>
    <card-text [text]="option()" [breaks]="true" />
    <div class="popover-foot">
      <button type="button" class="button text" (click)="close('post_comment')">
        {{ labels()['post_as_comment'] }}
      </button>
      <button type="button" class="button" (click)="close('post_answer')">
        {{ labels()['post_as_answer'] }}
      </button>
    </div>
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      flex-direction: column;
      min-height: 0;
      text-align: center;
    }
    .icon-button {
      position: absolute;
      top: 8px;
      inset-inline-end: 8px;
    }
    .popover-title {
      padding-inline: 52px;
    }
    card-text {
      display: block;
      min-height: 0;
      padding: 12px 20px 20px;
      font: var(--type-body);
      overflow: auto;
    }
    .button {
      flex: 1 1 auto;
      padding-inline: 12px;
    }
  `,
})
export class PopupPostRecOptionPage {
  /**
   * Shown with its line breaks kept. It isn't handed back on closing, so the opener has to keep
   * its own copy for posting.
   */
  readonly option = input('');

  /**
   * The cross hands back a word of its own instead of nothing. An opener that tests only for a
   * missing answer would take 'close' for a choice.
   */
  readonly close = closing<'post_answer' | 'post_comment' | 'close'>();

  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('POPUPRECOPTION');
  protected readonly closeOutline = closeOutline;
}
