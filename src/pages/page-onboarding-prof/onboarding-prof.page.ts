/*
 * Shows a membership card whose rows are built in code, and saves it. `fields` makes the rows from
 * labels, and `rows` leaves out those that don't apply. `entries` lays what the member typed over
 * what the profile stores, and `state` judges the result by the edition's rules. Finishing hands
 * `CardSaving` a function that builds both requests from the same entries.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { AppConfig } from '../../editions/app-config';
import { CardFrame } from '../../components/membership/card-frame';
import { cardCore, declaration, type FilledCard } from '../../components/membership/card-request';
import { CardSaving } from '../../components/membership/card-saving';
import {
  type CardEntries,
  type FieldKey,
  isProfessor,
  PROFESSORS_COMPANY,
  storedEntries,
} from '../../components/membership/field-rules';
import { MembershipField } from '../../components/membership/membership-field';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import { spoken } from '../../providers/own-texts';
import type { ChosenPlace } from '../../providers/places';
import { ProfileService } from '../../providers/profile';
import type { MembershipField as Field } from '../../records/settings';
import { toBase64 } from '../../text/encode';
import type { Labels, LabelsOf } from '../../text/labels';
import type { PageHooks } from '../page-hooks';
import { completeness } from './completeness';

/** The former membership card, for communities that don't configure its rows: they are the same for every role. */
@Component({
  selector: 'page-onboarding-prof',
  imports: [CardFrame, MembershipField],
  template: `
    <card-frame [complete]="state().complete" [canFinish]="state().canFinish" (finished)="userRegistration()">
      @for (field of rows(); track field.key) {
        <membership-field
          [field]="field"
          [entry]="entries()[field.key] ?? ''"
          [birth]="entries().age ? 'both' : 'age'"
          [latestYear]="thisYear"
          (entryChange)="enter(field.key, $event)"
          (placed)="place.set($event)"
        />
      }
    </card-frame>
  `,
})
export class OnboardingProfPage implements PageHooks {
  readonly role = input('');
  /** The labels of the employer and of the year of passing, by their names. */
  readonly keys = input<string[]>([]);

  private readonly cardSaving = inject(CardSaving);
  private readonly menu = inject(Menu);
  private readonly profile = inject(ProfileService);
  private readonly store = inject(GlobalStore);
  private readonly labels = inject(LanguagesProvider).section('MEMBERSHIP');

  /** For communities whose labels have no names for these. */
  private readonly texts = spoken({
    english: { company: 'Company', year_of_passing: 'Year of passing' },
    hindi: { company: 'कंपनी', year_of_passing: 'पास होने का साल' },
  });

  /**
   * Read once when the page is created; the template hands it to the fields as the latest year to
   * offer.
   */
  protected readonly thisYear = new Date().getFullYear();
  /**
   * Holds changed rows only, so a profile that loads late still fills the others without
   * overwriting what was typed.
   */
  private readonly typed = signal<CardEntries>({});
  protected readonly place = signal<ChosenPlace | undefined>(undefined);

  /**
   * All seven rows, also those that aren't shown: saving works with this list, not with `rows`.
   */
  private readonly fields = computed<Field[]>(() => {
    const labels: Labels & LabelsOf<'MEMBERSHIP'> = this.labels();
    // Told apart by position: first the label name of the employer, then that of the year. A
    // missing one becomes an empty name, and an empty label falls back to the built-in text.
    const [employer = '', year = ''] = this.keys();
    const { company, year_of_passing } = this.texts();
    return [
      row('name', 'input', labels['name_placeholder']),
      row('gender', 'ion-select', labels['gender_placeholder']),
      row('age', 'datetime', labels['age_button']),
      row('location', 'popup', labels['location_button']),
      row('designation', 'input', labels[AppConfig.positionLabel]),
      row('attribute_1', 'input', labels[employer] || company),
      row('attribute_2', 'year', labels[year] || year_of_passing),
    ];
  });

  /**
   * With the extra fields off five rows remain; with them on a professor sees six, since the
   * company row is left out, and everyone else sees seven.
   */
  protected readonly rows = computed(() =>
    this.fields().filter(({ key }) => {
      if (key === 'attribute_1') return this.store.show_extra_fields() && !isProfessor(this.role());
      return key !== 'attribute_2' || this.store.show_extra_fields();
    }),
  );

  /**
   * What was typed is spread last and so wins, even when it is an empty text: a row that the
   * member has cleared stays cleared.
   */
  protected readonly entries = computed<CardEntries>(() => {
    const me = this.profile.me();
    const stored = me ? storedEntries(me, this.fields()) : {};
    // Professors have no company row to fill in, so the usual company stands in where none is
    // stored. A stored one is kept.
    if (isProfessor(this.role())) stored.attribute_1 ||= PROFESSORS_COMPANY;
    return { ...stored, ...this.typed() };
  });

  protected readonly state = computed(() => completeness(AppConfig.formerCard, this.profile.me(), this.entries()));

  /**
   * A failed load is swallowed here. When the profile does come, `entries` and `state` follow by
   * themselves because they read its signal.
   */
  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
    if (!this.profile.me()) this.profile.load().catch(() => undefined);
  }

  /**
   * Makes a new object each time: a signal compares by identity, so changing the old one in place
   * would update nothing.
   */
  protected enter(key: FieldKey, entry: string): void {
    this.typed.update(typed => ({ ...typed, [key]: entry }));
  }

  protected async userRegistration(): Promise<void> {
    // The entries are read when `save` calls this function, not when the button is tapped, and the
    // profile is the one that `save` passes in.
    await this.cardSaving.save(profile => {
      const entries = this.entries();
      const card: FilledCard = { role: this.role(), fields: this.fields(), entries, profile, place: this.place() };
      // Here a professor may have another company than the usual one.
      const company = entries.attribute_1 ?? '';
      // `attribute_2` must come after the spread to replace what the shared helpers put there. The
      // company 'Studio' goes out as 'Studio' in the declaration and as 'U3R1ZGlv' in the update;
      // an empty one is undefined in the declaration.
      return {
        declaration: { ...declaration(card), attribute_2: company || undefined },
        update: { ...cardCore(card), attribute_2: toBase64(company) },
        withWelcomeNote: false,
      };
    });
  }
}

/**
 * Every row counts as mandatory and visible; leaving one out is up to `rows`. A missing label
 * becomes an empty text.
 */
function row(key: FieldKey, input_type: Field['input_type'], label: string | undefined): Field {
  return { key, input_type, label: label ?? '', mandatory: 1, visible: 1 };
}
