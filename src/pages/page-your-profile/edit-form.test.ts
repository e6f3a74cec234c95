import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { NOTHING_TYPED } from '../../components/membership/profile-update';
import { Api } from '../../providers/api/api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import type { MemberProfile } from '../../records/members';
import { EditForm } from './edit-form';
import { OwnEditing } from './own-editing';

// A missing phone is written as the text None in the second case, not as an empty string.
it.each([
  { name: 'Asha', email: '', mobile_number: '+91-9876543210', fields: ['E-mail'] },
  { name: 'Asha', email: 'asha@example.org', mobile_number: 'None', fields: ['Phone'] },
  { name: '', email: 'asha@example.org', mobile_number: '+91-9876543210', fields: ['User Name'] },
])('has a named field for what is missing, and a pencil beside the rest: $fields', async ({ fields, ...me }) => {
  const phone = { key: 'mobile', label: 'Phone', input_type: 'phone', mandatory: 0, visible: 1 };
  const get = async () => ({ YOURPROFILE: { update_email_id: 'E-mail' } });
  TestBed.configureTestingModule({
    providers: [
      { provide: Api, useValue: { get } },
      { provide: Navigation, useValue: {} },
      { provide: OwnEditing, useValue: { draft: signal(NOTHING_TYPED), fields: signal([phone]) } },
    ],
  });
  // The labels have to be there before the form is drawn, because the expected name E-mail comes
  // from them.
  await TestBed.inject(LanguagesProvider).restore();
  TestBed.inject(GlobalStore).isMobileConfig.set(true);
  const form = TestBed.createComponent(EditForm);
  form.componentRef.setInput('me', me as MemberProfile);
  await form.whenStable();
  // A closed line shows its text and a pencil and leaves its projected input out of the document,
  // so this finds just the open ones.
  const inputs = [...(form.nativeElement as HTMLElement).querySelectorAll('opened-line input')];
  expect(inputs.map(input => input.getAttribute('aria-label'))).toEqual(fields);
});
