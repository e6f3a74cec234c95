import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/layout/page-header';
import { NotificationApi } from '../../providers/api/notification-api';
import { Overlays } from '../../providers/overlays';
import { spoken } from '../../providers/own-texts';
import { ProfileService } from '../../providers/profile';
import { SessionService } from '../../providers/session';
import { isOn } from '../../records/common';

const ENGLISH = {
  preference: 'Set your preference',
  everything: 'Notify me on all activities :',
  allCards: 'On all cards in my feed',
  myCards: 'On my cards only',
  aboutMe: 'About me, my comments\nand my #topics only',
  always: '(always on)',
  explained: `You can set your notification
preferences here. Choose to get
all notifications or you can turn off
specific aspects.

The last option is minimal and
mandatory, hence always on.`,
};

const HINDI: typeof ENGLISH = {
  preference: 'अपनी पसंद चुनें',
  everything: 'सभी गतिविधियों की सूचना दें :',
  allCards: 'मेरी फ़ीड के सभी कार्ड पर',
  myCards: 'सिर्फ़ मेरे कार्ड पर',
  aboutMe: 'सिर्फ़ मेरे बारे में, मेरे कमेंट\nऔर मेरे #टॉपिक पर',
  always: '(हमेशा चालू)',
  explained: `यहाँ आप चुन सकते हैं कि आपको
किन बातों की सूचना मिले: सभी की,
या सिर्फ़ कुछ की।

आख़िरी विकल्प सबसे ज़रूरी है,
इसलिए वह हमेशा चालू रहता है।`,
};

/** Which activities the member hears of. Every change is saved at once. */
@Component({
  selector: 'page-notification-settings',
  imports: [IonContent, PageHeader],
  templateUrl: './notification-settings.page.html',
  styleUrl: './notification-settings.page.css',
})
export class NotificationSettingsPage {
  protected readonly texts = spoken({ english: ENGLISH, hindi: HINDI });
  private readonly api = inject(NotificationApi);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  private readonly session = inject(SessionService);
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
        if (!(await this.session.isOver(error))) void this.overlays.tellFailure(error);
        return;
      }
      await this.profile.load().catch(() => undefined);
    });
  }
}
