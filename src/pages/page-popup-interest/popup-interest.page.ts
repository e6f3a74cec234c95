import { Component, inject, input, type OnInit, signal } from '@angular/core';
import { closeOutline, searchOutline } from 'ionicons/icons';
import { ChosenTags } from '../../components/hashtags/chosen-tags';
import { TagChoice } from '../../components/hashtags/tag-choice';
import { TypesTags } from '../../components/hashtags/types-tags';
import { Icon } from '../../components/layout/icon';
import { OfferCount } from '../../components/layout/offer-count';
import { closing } from '../../providers/navigation';
import { LanguagesProvider } from '../../providers/languages';

/** All suggested #tags at once, for a card that is being written. Nothing changes until DONE. */
@Component({
  selector: 'page-popup-interest',
  imports: [ChosenTags, Icon, OfferCount, TypesTags],
  templateUrl: './popup-interest.page.html',
  styleUrl: './popup-interest.page.css',
})
export class PopupInterestPage implements OnInit {
  readonly selectedHashTags = input<readonly string[]>([]);
  readonly hashTags = input<readonly string[]>([]);

  readonly close = closing<readonly string[]>();

  protected readonly labels = inject(LanguagesProvider).section('POPUPINTEREST');
  protected readonly icons = { closeOutline, searchOutline };
  protected readonly choice = new TagChoice(signal<readonly string[]>([]), { clean: text => text.trim() });

  ngOnInit(): void {
    this.choice.chosen.set(this.selectedHashTags());
    this.choice.offer(this.hashTags());
  }

  protected next(): void {
    // What stands in the field is meant, too. One that is too long stays there, and the member has been told why.
    this.choice.enterTag();
    if (!this.choice.typed().trim()) void this.close(this.choice.chosen());
  }
}
