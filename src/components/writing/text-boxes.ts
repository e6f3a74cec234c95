import { inject, Injectable } from '@angular/core';
import { MemberState } from '../../providers/member-state';
import { TextBox } from './text-box';

/** Texts that were begun or couldn't be sent wait in their conversation until the member comes back to it. */
@Injectable({ providedIn: 'root' })
export class TextBoxes {
  private readonly boxes = new Map<string, TextBox>();

  constructor() {
    inject(MemberState).onDrop(isSameMember => {
      if (!isSameMember) this.boxes.clear();
    });
  }

  of(conversation: string): TextBox {
    const box = this.boxes.get(conversation) ?? new TextBox();
    this.boxes.set(conversation, box);
    return box;
  }
}
