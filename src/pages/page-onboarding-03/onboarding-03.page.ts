import { Component, computed, inject, input, signal } from '@angular/core';
import { ListLoader } from '../../components/layout/list-loader';
import { CardFrame } from '../../components/membership/card-frame';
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
import { nextTry } from '../../device/network';
import { Menu } from '../../providers/menu';
import { Navigation } from '../../providers/navigation';
import { ownTexts } from '../../providers/own-texts';
import type { ChosenPlace } from '../../providers/places';
import { ProfileService } from '../../providers/profile';
import { RoleLabels } from '../../providers/role-labels';
import type { LabelsConfig, MembershipField as Field } from '../../records/settings';
import { phoneNumber } from '../../text/phone-numbers';
import type { PageHooks } from '../page-hooks';

/** The last step of joining: every new member fills in the fields that the community wants of the member's role. */
@Component({
  selector: 'page-onboarding-03',
  imports: [CardFrame, ListLoader, MembershipField],
  templateUrl: './onboarding-03.page.html',
})
export class Onboarding03Page implements PageHooks {
  readonly role = input<string>();
  readonly keys = input<LabelsConfig['fields']>();

  private readonly cardSaving = inject(CardSaving);
  private readonly roleLabels = inject(RoleLabels);
  private readonly menu = inject(Menu);
  private readonly navigation = inject(Navigation);
  private readonly ownTexts = ownTexts();
  private readonly profile = inject(ProfileService);

  private left = false;
  /** Only what the member has changed: what is stored may still be on its way. */
  private readonly typed = signal<CardEntries>({});
  protected readonly place = signal<ChosenPlace | undefined>(undefined);

  protected readonly membership_role = computed(() =>
    this.role() && this.keys()
      ? this.role()
      : cardRole(this.profile.me()?.membership_role, this.roleLabels.labels(), this.role()),
  );
  protected readonly fields = computed(() =>
    cardFields(this.membership_role(), this.keys() ?? this.roleLabels.labels().fields),
  );
  protected readonly waitsForFields = computed(() => !this.keys() && !this.roleLabels.labels().roles.length);
  protected readonly userInput = computed<CardEntries>(() => {
    const me = this.profile.me();
    return { ...(me && storedEntries(me, this.fields())), ...this.typed() };
  });
  protected readonly checkCondition = computed(() => isComplete(this.fields(), this.userInput()));
  protected readonly errorMessage = signal('');

  async ionViewDidEnter(): Promise<void> {
    this.menu.swipes.set(false);
    // What fails here is asked for again with done.
    const profile = this.profile.me() ?? this.profile.load().catch(() => undefined);
    if (this.keys()) return;
    await this.loadFields();
    await profile;
    // Only the member can say whose card it is. On a slow line they may come here before the community's roles.
    if (!this.membership_role() && !this.left) await this.navigation.setRoot('Onboarding02Page');
  }

  ionViewWillLeave(): void {
    this.left = true;
  }

  /** Without its rows the card is no card: what fails is asked for until it comes. */
  private async loadFields(): Promise<void> {
    while (!this.left && !(await this.roleLabels.load()).roles.length) await nextTry();
  }

  protected enter(field: Field, entry: string): void {
    this.typed.update(typed => ({ ...typed, [field.key]: entry }));
    if (field.input_type === 'phone') {
      this.errorMessage.set(phoneNumber(entry) ? '' : this.ownTexts().phone_digits);
    }
  }

  protected async userRegistration(): Promise<void> {
    await this.cardSaving.save(profile => {
      const card: FilledCard = {
        role: this.membership_role(),
        fields: this.fields(),
        entries: this.userInput(),
        profile,
        place: this.place(),
      };
      return { declaration: declaration(card), update: cardUpdate(card), withWelcomeNote: true };
    });
  }
}
