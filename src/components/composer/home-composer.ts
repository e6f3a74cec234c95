import { computed, inject, Injectable } from '@angular/core';
import { whenIdle } from '../../device/waiting';
import { GlobalStore } from '../../providers/global-store';
import { MemberState } from '../../providers/member-state';
import { ZoneApi } from '../../providers/api/zone-api';
import type { ZoneChoice } from '../../records/zones';
import { EMPTY_CARD } from './card-draft';
import { Composer, Drafts } from './composer';
import { HOME_COMPOSER } from './composer-variants';

/** Another home timeline takes the place of this one, after a new profile for example: the card goes on there, until logout. */
@Injectable({ providedIn: 'root' })
class HomeDrafts extends Drafts {
  constructor() {
    super();
    inject(MemberState).onDrop(isSameMember => {
      if (isSameMember) return;
      this.draft.set(EMPTY_CARD);
      this.aside.set(null);
    });
  }
}

/** Cards written on the home timeline go to any zone of the member, or to everybody who follows their tags. */
export class HomeComposer extends Composer {
  readonly variant = HOME_COMPOSER;

  private readonly api = inject(ZoneApi);
  private readonly store = inject(GlobalStore);
  /** Another object whenever the member may have other zones; a mask has its own. */
  private readonly changes = computed(() => [this.store.identity(), this.store.isZoneEdited()]);
  private askedAt = this.changes();
  private list: Promise<ZoneChoice[]> | null = whenIdle().then(() => this.listOfZones());

  protected override begin(): Drafts {
    return inject(HomeDrafts);
  }

  zones(): Promise<ZoneChoice[]> {
    if (this.askedAt !== this.changes()) this.forgetZones();
    this.askedAt = this.changes();
    return (this.list ??= this.listOfZones());
  }

  /** The next card asks for them again. */
  forgetZones(): void {
    this.list = null;
  }

  afterPublishing(): void {
    this.store.tagChanges.update(count => count + 1);
    this.page.reload('refreshing');
  }

  /** A list that didn't come counts as empty, and is asked for again with the next card. */
  private listOfZones(): Promise<ZoneChoice[]> {
    return this.api.grouped().catch(() => {
      this.list = null;
      return [];
    });
  }
}
