import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/layout/page-header';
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

  protected readonly allCards = signal(this.choice.current.all_cards_in_my_feed);
  protected readonly myCards = signal(this.choice.current.my_cards_only);
  protected readonly everything = computed(() => this.allCards() && this.myCards());

  protected checkUncheckAll(on: boolean): void {
    this.allCards.set(on);
    this.myCards.set(on);
    this.save();
  }

  protected save(): void {
    this.choice.save({ all_cards_in_my_feed: this.allCards(), my_cards_only: this.myCards() });
  }
}
