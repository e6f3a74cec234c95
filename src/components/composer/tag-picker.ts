/*
 * Lets the writer choose the card's tags from a field, a short row of suggestions or a popup with
 * the whole list. The state lives in the composer's tagChoice, which publishing reads as well, so
 * this component only passes choices on to it.
 */
import { Component, computed, type ElementRef, inject, viewChild } from '@angular/core';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { ChosenTags } from '../hashtags/chosen-tags';
import { focusNext } from '../layout/focus-next';
import { OfferCount } from '../layout/offer-count';
import { TypesTags } from '../hashtags/types-tags';
import { Composer } from './composer';

const SUGGESTED = 6;

/** The #tags under which the card is filed: typed, or picked among those that others use. */
@Component({
  selector: 'tag-picker',
  imports: [ChosenTags, OfferCount, TypesTags],
  templateUrl: './tag-picker.html',
  styleUrl: './tag-picker.css',
})
export class TagPicker {
  private readonly composer = inject(Composer);
  private readonly navigation = inject(Navigation);
  protected readonly labels = inject(LanguagesProvider).section(this.composer.variant.labels);
  private readonly focusNext = focusNext();
  private readonly field = viewChild.required<ElementRef<HTMLElement>>('field');
  protected readonly choice = this.composer.tagChoice;
  protected readonly suggested = computed(() => this.choice.suggested().slice(0, SUGGESTED));
  /**
   * With 6 suggestions all are in view and this is false; the seventh makes it true.
   */
  protected readonly hasMore = computed(() => this.choice.suggested().length > SUGGESTED);

  /**
   * If the tapped suggestion goes away, focus falls back to the body, and the field takes it;
   * focus that is elsewhere stays there.
   */
  protected choose(tag: string): void {
    this.choice.categorySelection(tag);
    // The suggestions may be others now.
    this.focusNext(() => (document.activeElement === document.body ? this.field().nativeElement : null));
  }

  protected async showAllInterest(): Promise<void> {
    const tags = await this.navigation.popover('PopupInterestPage', {
      selectedHashTags: this.choice.chosen(),
      hashTags: this.choice.suggested(),
    });
    // No result leaves the choice as it was, while an empty list is a result too and clears it.
    if (tags) this.choice.chosen.set(tags);
  }
}
