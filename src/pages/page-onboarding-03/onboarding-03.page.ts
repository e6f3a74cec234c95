import { Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { MenuController } from '@ionic/angular/menu-controller';
import { checkmark } from 'ionicons/icons';
import { AppConfig } from '../../app/config/app-config';
import { CardPicture } from '../../components/membership/card-picture';
import { cardUpdate, declaration, type FilledCard } from '../../components/membership/card-request';
import { CardSaving } from '../../components/membership/card-saving';
import {
  cardFields,
  cardRole,
  type CardEntries,
  isComplete,
  storedEntries,
} from '../../components/membership/field-rules';
import { MembershipField } from '../../components/membership/membership-field';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { LanguagesProvider } from '../../providers/languages';
import { Overlays } from '../../providers/overlays';
import type { ChosenPlace } from '../../providers/places';
import { ProfileService } from '../../providers/profile';
import { RoleLabels } from '../../providers/role-labels';
import type { LabelsConfig, MembershipField as Field } from '../../records/settings';
import type { PageHooks } from '../page-hooks';

/** The last step of joining: every new member fills in the fields that the community wants of the member's role. */
@Component({
  selector: 'page-onboarding-03',
  imports: [CardPicture, IonContent, IonIcon, MembershipField, SafeHtmlPipe],
  templateUrl: './onboarding-03.page.html',
  styleUrl: './onboarding-03.page.css',
  host: { '[class]': 'appName' },
})
export class Onboarding03Page implements PageHooks {
  readonly role = input<string>();
  readonly keys = input<LabelsConfig['fields']>();

  private readonly cardSaving = inject(CardSaving);
  private readonly labelsConfig = inject(RoleLabels);
  private readonly menu = inject(MenuController);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  protected readonly labels = inject(LanguagesProvider).section('MEMBERSHIP');

  protected readonly me = this.profile.me;
  protected readonly appName = AppConfig.appName;
  protected readonly checkmark = checkmark;
  private saving = false;
  /** Only what the member has changed: what is stored may still be on its way. */
  private readonly typed = signal<CardEntries>({});
  protected readonly place = signal<ChosenPlace | undefined>(undefined);

  protected readonly membership_role = computed(() =>
    this.role() && this.keys()
      ? this.role()
      : cardRole(this.profile.me()?.membership_role, this.labelsConfig.labels(), this.role()),
  );
  protected readonly fields = computed(() =>
    cardFields(this.membership_role(), this.keys() ?? this.labelsConfig.labels().fields),
  );
  protected readonly userInput = computed<CardEntries>(() => {
    const me = this.profile.me();
    return { ...(me && storedEntries(me, this.fields())), ...this.typed() };
  });
  protected readonly checkCondition = computed(() => isComplete(this.fields(), this.userInput()));
  protected readonly errorMessage = signal('');

  ionViewDidEnter(): void {
    void this.menu.swipeGesture(false, 'menu1');
    if (!this.keys()) void this.labelsConfig.load();
    // What fails here is asked for again with done.
    if (!this.profile.me()) this.profile.load().catch(() => undefined);
  }

  protected enter(field: Field, entry: string): void {
    this.typed.update(typed => ({ ...typed, [field.key]: entry }));
    if (field.input_type === 'phone') {
      this.errorMessage.set(entry.length === 10 ? '' : '*Please enter 10 digit phone number');
    }
  }

  protected async userRegistration(): Promise<void> {
    if (this.saving) return;
    this.saving = true;
    try {
      const profile = this.profile.me() ?? (await this.profile.load());
      const card: FilledCard = {
        role: this.membership_role(),
        fields: this.fields(),
        entries: this.userInput(),
        profile,
        place: this.place(),
      };
      const texts = { declaration: declaration(card), update: cardUpdate(card) };
      await this.cardSaving.save({ ...texts, memberId: profile.id, withWelcomeNote: true });
    } catch (error) {
      await this.overlays.tellFailure(error);
    } finally {
      this.saving = false;
    }
  }
}
