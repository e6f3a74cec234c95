import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/layout/page-header';
import { NotificationApi } from '../../providers/api/notification-api';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { isOn } from '../../records/common';

/** Which activities the member hears of. Every change is saved at once. */
@Component({
  selector: 'page-notification-settings',
  imports: [IonContent, PageHeader],
  templateUrl: './notification-settings.page.html',
  styleUrl: './notification-settings.page.css',
})
export class NotificationSettingsPage {
  private readonly api = inject(NotificationApi);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  private readonly saved = this.profile.me()?.notification_config;
  /** Saves go out one after the other, so that the latest state is the one that stays. */
  private saves = Promise.resolve();

  protected readonly allCards = signal(isOn(this.saved?.all_cards_in_my_feed));
  protected readonly myCards = signal(isOn(this.saved?.my_cards_only));
  protected readonly everything = computed(() => this.allCards() && this.myCards());

  protected checkUncheckAll(on: boolean): void {
    this.allCards.set(on);
    this.myCards.set(on);
    this.save();
  }

  protected save(): void {
    const config = { all_cards_in_my_feed: this.allCards(), my_cards_only: this.myCards() };
    this.saves = this.saves.then(async () => {
      try {
        await this.api.configure(config);
      } catch (error) {
        void this.overlays.tellFailure(error);
        return;
      }
      await this.profile.load().catch(() => undefined);
    });
  }
}
