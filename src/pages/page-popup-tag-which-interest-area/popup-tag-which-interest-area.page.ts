/*
 * Lets the member tick one or both categories for a tag and saves them before handing back 'open'.
 * Each tap on a chip changes the list of chosen ones, and that list is turned into a single word
 * for the API on submitting. The popup closes with 'open' only after the API has accepted; until
 * then every failure leaves it open with its ticks.
 */
import { Component, inject, input, signal } from '@angular/core';
import { closeOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { closing, type Needed } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import type { HashtagEntry } from '../../records/hashtags';

/**
 * The same words serve as keys of the labels and as types for the API, so renaming one touches
 * both.
 */
type Category = 'life' | 'work';

const AT_TOP = { position: 'top' } as const;

/** Asks whether a #tag belongs to work or to life, before the member follows it. */
@Component({
  selector: 'page-popup-tag-which-interest-area',
  imports: [Icon],
  template: `
    <button type="button" class="icon-button" [attr.aria-label]="names().close" (click)="close('close')">
      <app-icon [icon]="closeOutline" aria-hidden="true" />
    </button>
    <h2>{{ labels()['is_this_a_work_or_life_tag'] }}</h2>
    <p class="second">({{ labels()['choose_one_or_both'] }} )</p>
    <div class="chips">
      @for (category of categories; track category) {
        <button
          type="button"
          class="chip"
          [attr.aria-pressed]="chosen().includes(category)"
          (click)="categorySelection(category)"
        >
          {{ labels()[category] }}
        </button>
      }
    </div>
    <button type="button" class="button" [disabled]="submit.busy()" (click)="submit()">{{ labels()['done'] }}</button>
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: 12px;
      padding: 8px 20px 20px;
      text-align: center;
    }
    .icon-button {
      justify-self: end;
      margin: 0 -12px -12px;
    }
  `,
})
export class PopupTagWhichInterestAreaPage {
  readonly tag: Needed<HashtagEntry> = input.required();
  /**
   * 'open' means that the category is saved, 'close' that the member left by the cross.
   */
  readonly close = closing<'open' | 'close'>();

  private readonly api = inject(HashtagApi);
  private readonly overlays = inject(Overlays);
  protected readonly labels = inject(LanguagesProvider).section('POPUPINTERESTAREA');
  protected readonly names = controlNames();
  protected readonly closeOutline = closeOutline;
  protected readonly categories = ['life', 'work'] as const;
  protected readonly chosen = signal<readonly Category[]>([]);

  protected categorySelection(category: Category): void {
    // Ticks or unticks. A new list is made each time, since a signal tells of a change only when
    // it gets another object. Tapping life, work and life again gives ['life'], ['life', 'work']
    // and then ['work'].
    this.chosen.update(chosen =>
      chosen.includes(category) ? chosen.filter(other => other !== category) : [...chosen, category],
    );
  }

  protected readonly submit = once(async () => {
    const chosen = this.chosen();
    // With an empty list chosen[0] would be undefined, so nothing may get past this line without a
    // tick.
    if (!chosen.length) return this.overlays.toast('Choose atleast one category', AT_TOP);
    try {
      // There are just two categories and none can be in the list twice, so more than one means
      // both: ['work'] gives 'work', ['work', 'life'] gives 'both'.
      const type = chosen.length > 1 ? 'both' : chosen[0];
      // The API takes a list, though only one tag is dealt with here.
      await this.api.categorise([{ name: this.tag().hashtag.name, type }]);
      await this.close('open');
    } catch (error) {
      await this.overlays.toastFailure(error, AT_TOP);
    }
  });
}
