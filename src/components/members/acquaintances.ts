import { computed, inject, signal } from '@angular/core';
import { MemberApi } from '../../providers/api/member-api';
import { ProfileService } from '../../providers/profile';
import type { MemberSummary } from '../../records/members';
import { sameMember } from '../../text/ids';

/** The few members whom replies on a page may mention; the server names them once, and the page narrows them as somebody types. */
export class Acquaintances {
  private readonly api = inject(MemberApi);
  private readonly me = inject(ProfileService).me;
  private readonly members = signal<readonly MemberSummary[]>([]);
  private asked: Promise<void> | undefined;

  /** Their ids as they came, the own one among them: mentions of others are no links here. */
  readonly known = computed<ReadonlySet<string>>(() => new Set(this.members().map(({ id }) => id)));

  constructor() {
    void this.ask();
  }

  async people(query: string): Promise<MemberSummary[]> {
    await this.ask();
    const sought = query.trim().toLowerCase();
    return this.members().filter(
      ({ id, name }) => !sameMember(id, this.me()?.id) && name.toLowerCase().includes(sought),
    );
  }

  private ask(): Promise<void> {
    return (this.asked ??= this.api.search().then(
      members => this.members.set(members),
      // Nothing was lost; the next mention asks again.
      () => void (this.asked = undefined),
    ));
  }
}
