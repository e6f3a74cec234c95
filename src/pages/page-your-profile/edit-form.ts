/*
 * Shows the member's details as editable rows and collects what is typed in the draft of
 * OwnEditing. Reading goes through entry, which combines the saved profile with the draft; writing
 * replaces the draft with a changed copy, so the computed checks here and the saving code see the
 * same values. Nothing is sent from here.
 */
import { Component, computed, inject, input } from '@angular/core';
import { MembershipField } from '../../components/membership/membership-field';
import { countryCode, type EntryKey, entryOf, numberOf } from '../../components/membership/profile-update';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import type { ChosenPlace } from '../../providers/places';
import type { MemberProfile } from '../../records/members';
import type { MembershipField as Field } from '../../records/settings';
import { isEmail } from '../../text/identifier';
import { phoneNumber } from '../../text/phone-numbers';
import { OpenedLine } from './opened-line';
import { OwnEditing } from './own-editing';

const ATTRIBUTES = ['attribute_1', 'attribute_2', 'attribute_3', 'attribute_4', 'attribute_5', 'attribute_6'] as const;

/** A row as the profile asks for it: nothing is marked as missing, and nothing explained. */
const row = (key: Field['key'], label = '', input_type: Field['input_type'] = 'input'): Field => ({
  key,
  label,
  input_type,
  mandatory: 0,
  visible: 1,
});

/** The rows in which members change what their card says. */
@Component({
  selector: 'edit-form',
  imports: [MembershipField, OpenedLine],
  templateUrl: './edit-form.html',
  styleUrl: './edit-form.css',
})
export class EditForm {
  readonly me = input.required<MemberProfile>();

  protected readonly editing = inject(OwnEditing);
  protected readonly store = inject(GlobalStore);
  protected readonly labels = inject(LanguagesProvider).section('YOURPROFILE');

  protected readonly code = computed(() => countryCode(this.me()));
  protected readonly phone = computed(() => this.editing.fields().find(({ key }) => key === 'mobile'));
  /**
   * An empty address isn't called wrong: whether something has to be filled in is decided when
   * saving.
   */
  protected readonly isEmailWrong = computed(() => !!this.entry('email') && !isEmail(this.entry('email')));
  /**
   * The check runs on the number that numberOf makes of the profile and the typed entry, not on
   * the bare text in the field.
   */
  protected readonly isPhoneWrong = computed(
    () => !!this.entry('mobile') && !phoneNumber(numberOf(this.me(), this.editing.draft().entries.mobile) ?? ''),
  );

  protected readonly rows = computed(() => {
    const { select_dob, search } = this.labels();
    return {
      name: row('name', 'User Name'),
      email: row('name', this.labels()['update_email_id']),
      phone: row('mobile', this.phone()?.label, 'phone'),
      gender: row('gender', 'Select gender', 'ion-select'),
      dob: row('age', select_dob, 'datetime'),
      place: row('location', search, 'popup'),
    };
  });
  /** Those that the member's role asks for. */
  protected readonly captioned = computed(() => {
    const keys: Field['key'][] = [
      'designation',
      ...(this.store.show_extra_fields() ? [...ATTRIBUTES, 'attribute_7' as const] : []),
    ];
    // The order of the keys is the order of the rows. A key that the role's fields don't contain
    // gives no row, and attribute_2 is the one asked for as a year.
    return keys.flatMap(key => {
      const field = this.editing.fields().find(field => field.key === key);
      return field ? [row(key, field.label, key === 'attribute_2' ? 'year' : 'input')] : [];
    });
  });

  protected entry(key: EntryKey): string {
    return entryOf(this.me(), this.editing.draft(), key);
  }

  protected isTyped(key: EntryKey): boolean {
    // An emptied field counts as typed: its entry is an empty string, and undefined means
    // untouched.
    return this.editing.draft().entries[key] !== undefined;
  }

  /** Only what the list offers can be the chosen one. */
  protected gender(): string {
    const gender = this.entry('gender');
    // A stored value outside these three, such as None, comes back as an empty string, so no
    // option is marked.
    return ['female', 'male', 'other'].includes(gender) ? gender : '';
  }

  protected type(key: EntryKey, text: string): void {
    const entry = key === 'mobile' ? this.behindCode(text) : text;
    // A new object is needed, as a signal doesn't tell its readers about a change made inside the
    // old one. Entries for other keys are carried over.
    this.editing.draft.update(draft => ({ ...draft, entries: { ...draft.entries, [key]: entry } }));
  }

  /** The country code stands there already, and no number begins with a zero behind it. */
  private behindCode(number: string): string {
    const code = this.code() || '+91-';
    const whole = number.includes('+') ? phoneNumber(number) : undefined;
    // With the code +91- and a whole number of +91-9876543210, the first four characters go and
    // 9876543210 is kept.
    if (whole?.startsWith(code)) return whole.slice(code.length);
    // 09876543210 becomes 9876543210, and a lone 0 stays because a digit must follow the zeros
    // that are dropped. Text with other characters, such as a number with another country's plus
    // code, is kept as typed.
    return /^\d+$/.test(number) ? number.replace(/^0+(?=\d)/, '') : number;
  }

  protected place(place: ChosenPlace): void {
    this.editing.draft.update(draft => ({ ...draft, place }));
  }
}
