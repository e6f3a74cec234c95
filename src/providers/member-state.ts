import { Injectable } from '@angular/core';
import { changeSender } from './on-its-way';

/** Whoever keeps something of the signed-in member registers here how to drop it. */
@Injectable({ providedIn: 'root' })
export class MemberState {
  private readonly drops: ((isSameMember: boolean) => void)[] = [];

  /** `isSameMember`: only the mask goes on or off. */
  onDrop(drop: (isSameMember: boolean) => void): void {
    this.drops.push(drop);
  }

  /** After a logout, a refused session, and when the mask goes on or off. */
  drop(isSameMember = false): void {
    changeSender(isSameMember);
    for (const drop of this.drops) drop(isSameMember);
  }
}
