import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/layout/page-header';
import { ProfileService } from '../../providers/profile';
import { untilConnected } from '../../providers/until-connected';
import { NotificationChoice } from './notification-choice';

/** Which activities the member hears of, in English for everybody. Every change is saved at once. */
@Component({
  selector: 'page-notification-settings',
  imports: [IonContent, PageHeader],
  templateUrl: './notification-settings.page.html',
  styleUrl: './notification-settings.page.css',
})
export class NotificationSettingsPage {
  private readonly choice = inject(NotificationChoice);
  private readonly profile = inject(ProfileService);

  protected readonly isKnown = computed(() => !!this.choice.current());
  protected readonly allCards = computed(() => !!this.choice.current()?.all_cards_in_my_feed);
  protected readonly myCards = computed(() => !!this.choice.current()?.my_cards_only);
  protected readonly everything = computed(() => this.allCards() && this.myCards());

  constructor() {
    // Its answer may have got lost when the mask was put on or off.
    if (!this.isKnown()) void untilConnected()(() => this.profile.load());
  }

  protected save(allCards: boolean, myCards: boolean): void {
    this.choice.save({ all_cards_in_my_feed: allCards, my_cards_only: myCards });
  }
}
