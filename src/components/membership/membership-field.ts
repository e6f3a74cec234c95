import { Component, computed, type ElementRef, inject, input, model, output, signal, viewChild } from '@angular/core';
import { calendarOutline, chevronDown, locationOutline } from 'ionicons/icons';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { ownTexts } from '../../providers/own-texts';
import type { ChosenPlace } from '../../providers/places';
import type { MembershipField as Field } from '../../records/settings';
import { withoutWords } from '../../text/phone-numbers';
import { getYears, writtenDate } from '../../text/times';
import { Icon } from '../layout/icon';
import type { Choice } from './choice-list';
import { fieldMessage, isMissing, privacyNote } from './field-rules';

const ICONS: Partial<Record<Field['input_type'], string>> = {
  'ion-select': chevronDown,
  datetime: calendarOutline,
  year: calendarOutline,
  popup: locationOutline,
};

/** One row of the membership card, in the way its community wants it filled in. */
@Component({
  selector: 'membership-field',
  imports: [Icon],
  templateUrl: './membership-field.html',
  styleUrl: './membership-field.css',
})
export class MembershipField {
  readonly field = input.required<Field>();
  readonly entry = model('');
  readonly placed = output<ChosenPlace>();
  /** Which keyboard the phone offers for a text. */
  readonly type = input<'text' | 'email'>('text');
  /** How a date of birth shows. Only while it shows as an age alone, a latest year holds for it. */
  readonly birth = input<'age' | 'date' | 'both'>('age');
  /** Of passing. */
  readonly latestYear = input(new Date().getFullYear() + 1);

  private readonly navigation = inject(Navigation);
  private readonly labels = inject(LanguagesProvider).section('MEMBERSHIP');
  private readonly ownTexts = ownTexts();
  private readonly textBox = viewChild<ElementRef<HTMLInputElement>>('textBox');
  private readonly noteIsDue = signal(true);

  protected readonly isText = computed(() => ['input', 'phone'].includes(this.field().input_type));
  protected readonly isList = computed(() => this.field().input_type === 'ion-select');
  protected readonly icon = computed(() => ICONS[this.field().input_type]);
  protected readonly missing = computed(() => isMissing(this.field(), { [this.field().key]: this.entry() }));

  protected readonly genders = computed<Choice[]>(() => {
    const labels = this.labels();
    return [
      { value: 'female', label: labels['female'] },
      { value: 'male', label: labels['male'] },
      { value: 'other', label: labels['others'] },
    ];
  });

  /** The answer in words. */
  protected readonly shown = computed(() => {
    const entry = this.entry();
    const { input_type, key } = this.field();
    if (!entry) return '';
    if (input_type === 'ion-select') return this.genders().find(({ value }) => value === entry)?.label ?? entry;
    if (input_type === 'datetime') {
      const date = this.birth() === 'age' ? '' : writtenDate(entry, document.documentElement.lang);
      if (key !== 'age' || this.birth() === 'date') return date;
      const age = `${getYears(entry) ?? ''}\u00a0${this.ownTexts().years}`;
      return date ? `${date} (${age})` : age;
    }
    return entry;
  });

  protected typed(box: HTMLInputElement): void {
    // Phones offer digits alone there; other keyboards have letters too.
    if (this.field().input_type === 'phone' && withoutWords(box.value) !== box.value)
      box.value = withoutWords(box.value);
    this.entry.set(box.value);
  }

  /** Before the first word of something that stays private, the member is told so, until that was read once. */
  protected async getVisiblePopup(): Promise<void> {
    const message = privacyNote(this.field());
    if (!message || !this.noteIsDue()) return;
    // Without the keyboard in its way; closing the note must not bring the focus, and with it the note, back.
    this.textBox()?.nativeElement.blur();
    if ((await this.tell(message)) !== 'openDatePicker') return;
    this.noteIsDue.set(false);
    this.textBox()?.nativeElement.focus();
  }

  protected readonly choose = once((): Promise<void> => {
    switch (this.field().input_type) {
      case 'ion-select':
        return this.openPopover();
      case 'popup':
        return this.popupLocation();
      default:
        return this.popupAge();
    }
  });

  private async openPopover(): Promise<void> {
    await this.tell(fieldMessage(this.field()));
    await this.openSelect();
  }

  protected async openSelect(): Promise<void> {
    const params = { title: this.field().label, choices: this.genders(), chosen: this.entry() };
    this.take(await this.navigation.popover('ChoiceList', params));
  }

  /** Any date or year, not only the age. */
  private async popupAge(): Promise<void> {
    const { input_type, label } = this.field();
    if ((await this.tell(fieldMessage(this.field()))) !== 'openDatePicker') return;
    const range =
      input_type === 'year'
        ? { presentation: 'year' as const, min: '1950', max: String(this.latestYear()) }
        : { presentation: 'date' as const, max: this.birth() === 'age' ? '2002-12-31' : undefined };
    const params = { ...range, title: label, value: this.entry() };
    this.take(await this.navigation.modal('DatePicker', params));
  }

  private async popupLocation(): Promise<void> {
    await this.tell(fieldMessage(this.field()));
    const place = await this.navigation.popover('PopupLocationPage', {}, { cssClass: 'custom-popover' });
    if (!place) return;
    this.entry.set(place.display_location);
    this.placed.emit(place);
  }

  private take(answer: string | undefined): void {
    if (answer) this.entry.set(answer);
  }

  /** A community that has nothing to say about a field doesn't make its members read it. */
  private async tell(message: string): Promise<string | undefined> {
    return message ? this.navigation.popover('PopupAgePage', { message }) : 'openDatePicker';
  }
}
