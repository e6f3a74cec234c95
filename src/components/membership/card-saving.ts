import { inject, Injectable } from '@angular/core';
import { Analytics } from '../../providers/analytics';
import { messageOf } from '../../providers/api/api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { type Declaration, MembershipApi } from '../../providers/api/membership-api';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import type { MemberProfile } from '../../records/members';

export interface CardToSave {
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
  private readonly profile = inject(ProfileService);
  private readonly store = inject(GlobalStore);
  private saving = false;

  /** `fill` gets the stored profile: what the card doesn't ask for goes back as it is there. */
  async save(fill: (stored: MemberProfile) => CardToSave): Promise<void> {
    if (this.saving) return;
    this.saving = true;
    try {
      const stored = this.profile.me() ?? (await this.whileSaving(() => this.profile.load()));
      const card = fill(stored);
      if (await this.isAccepted(card)) await this.updateProfile(stored.id, card.update);
    } catch (error) {
      await this.overlays.tellFailure(error);
    } finally {
      this.saving = false;
    }
  }

  private async isAccepted({ declaration, withWelcomeNote }: CardToSave): Promise<boolean> {
    let doubt: { question: string } | null;
    try {
      doubt = await this.whileSaving(() => this.api.validate(declaration));
    } catch {
      // Nothing was claimed yet; the member taps done again.
      return false;
    }
    return !doubt || this.standsBy(doubt.question, withWelcomeNote);
  }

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

  private async updateProfile(memberId: string, update: object): Promise<void> {
    this.analytics.identify(memberId);
    let saved = false;
    try {
      await this.whileSaving(async () => {
        await this.api.update(update);
        saved = true;
        await this.api.clearSystemCard();
      });
      await this.navigation.setRoot('TabsPage');
    } catch (error) {
      // A saved card only misses its way on: done takes it again.
      if (!saved) await this.tellRefusal(error);
    }
  }

  private async tellRefusal(error: unknown): Promise<void> {
    const message = messageOf(error);
    if (message) await this.overlays.tell(message, { title: 'Alert', closesOutside: true });
    else await this.overlays.tellFailure(error);
  }

  private whileSaving<T>(work: () => Promise<T>): Promise<T> {
    return this.overlays.during(this.labels()['saving_your_profile'], work);
  }
}
