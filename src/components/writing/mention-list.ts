import { Component, input, output } from '@angular/core';
import type { MemberSummary } from '../../records/members';
import { PersonPicture } from '../layout/person-picture';

/** Members to mention while an "@" is being typed, and tags while it is a "#". */
@Component({
  selector: 'mention-list',
  imports: [PersonPicture],
  template: `
    @for (person of people(); track person.id) {
      <!-- The field keeps the keyboard open, so the tap must not take its focus. -->
      <button type="button" (mousedown)="$event.preventDefault()" (click)="picked.emit(person)">
        <person-picture [picture]="person.profile_image" [size]="32" />
        <span class="name two-lines" dir="auto">{{ person.name }}</span>
      </button>
    }
    @for (tag of tags(); track tag) {
      <button type="button" (mousedown)="$event.preventDefault()" (click)="tagPicked.emit(tag)">
        <span class="two-lines" dir="auto">#{{ tag }}</span>
      </button>
    }
  `,
  styles: `
    :host {
      display: block;
      max-height: 190px;
      padding: 4px 0;
      border: 1px solid var(--line);
      border-radius: var(--radius-field);
      background: var(--card);
      box-shadow: var(--shadow);
      overflow-y: auto;
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 48px;
      padding: 6px 12px;
      font: var(--type-text);
    }
    .name {
      text-transform: capitalize;
    }
  `,
})
export class MentionList {
  readonly people = input.required<readonly MemberSummary[]>();
  readonly tags = input<readonly string[]>([]);
  readonly picked = output<MemberSummary>();
  readonly tagPicked = output<string>();
}
