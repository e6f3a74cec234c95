import { inject, Injectable } from '@angular/core';
import { Analytics } from '../../providers/analytics';
import { messageOf, SessionOver } from '../../providers/api/failure';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { type Declaration, MembershipApi } from '../../providers/api/membership-api';
import { Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import type { MemberProfile } from '../../records/members';
import { OwnCard } from './own-card';

interface CardToSave {
  declaration: Declaration;
  update: object;
  /** Greets the member in place of asking whether the data are true. */
  withWelcomeNote: boolean;
}

/** Saves a membership card: the server looks at the declared data, the member stands by them, the tabs open. */
@Injectable({ providedIn: 'root' })
export class CardSaving {
  private readonly analytics = inject(Analytics);
  private readonly api = inject(MembershipApi);
  private readonly labels = inject(LanguagesProvider).section('MEMBERSHIP');
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly ownCard = inject(OwnCard);
  private readonly profile = inject(ProfileService);
  private readonly store = inject(GlobalStore);

  /** `fill` gets the stored profile: what the card doesn't ask for goes back as it is there. */
  readonly save = once(async (fill: (stored: MemberProfile) => CardToSave): Promise<void> => {
    try {
      const stored = this.profile.me() ?? (await this.whileSaving(() => this.profile.load()));
      const { declaration, update, withWelcomeNote } = fill(stored);
      const doubt = await this.whileSaving(() => this.api.validate(declaration));
      if (doubt && !(await this.standsBy(doubt.question, withWelcomeNote))) return;
      this.analytics.identify(stored.id);
      await this.whileSaving(async () => {
        await this.ownCard.saveCard(stored.id, update);
        await this.api.clearSystemCard();
      });
      await this.navigation.setRoot('TabsPage');
    } catch (error) {
      await this.tellFailure(error);
    }
  });

  private async standsBy(question: string, withWelcomeNote: boolean): Promise<boolean> {
    if (withWelcomeNote && this.store.welcome_note()) {
      const options = { cssClass: 'custom-popover-welcome-note', mustBeAnswered: true };
      await this.navigation.popover('PopupWelcomeNotePage', {}, options);
      return true;
    }
    const { self_declaration, cancel, confirm } = this.labels();
    const buttons = { cancel, confirm };
    return (await this.overlays.ask({ title: self_declaration, message: question, buttons })) === 'confirm';
  }

  /** The card says that all is done, so whatever keeps the member on it must be told. */
  private async tellFailure(error: unknown): Promise<void> {
    const message = messageOf(error);
    if (message && !(error instanceof SessionOver))
      await this.overlays.tell(message, { title: 'Alert', closesOutside: true });
    else await this.overlays.tellFailure(error);
  }

  private whileSaving<T>(work: () => Promise<T>): Promise<T> {
    return this.overlays.during(this.labels()['saving_your_profile'], work);
  }
}
