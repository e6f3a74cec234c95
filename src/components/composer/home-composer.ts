import { computed, inject, Injectable } from '@angular/core';
import { whenIdle } from '../../device/waiting';
import { GlobalStore } from '../../providers/global-store';
import { MemberState } from '../../providers/member-state';
import { isRefusal } from '../../providers/api/failure';
import { ZoneApi } from '../../providers/api/zone-api';
import type { ZoneChoice } from '../../records/zones';
import { Composer, Drafts } from './composer';
import { HOME_COMPOSER } from './composer-variants';

/** Another home timeline takes the place of this one, after a new profile for example: the card goes on there, until logout. */
@Injectable({ providedIn: 'root' })
class HomeDrafts {
  drafts = new Drafts();

  constructor() {
    inject(MemberState).onDrop(isSameMember => {
      if (!isSameMember) this.drafts = new Drafts();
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
  private list: Promise<ZoneChoice[]> | null = this.listOfZones(whenIdle());

  protected override begin(): Drafts {
    return inject(HomeDrafts).drafts;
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

  /** A list that got lost isn't an empty one: the card would go to everybody. */
  private listOfZones(start = Promise.resolve()): Promise<ZoneChoice[]> {
    const list = start
      .then(() => this.api.grouped())
      .catch(error => {
        if (isRefusal(error)) return [];
        throw error;
      });
    // Without zones the next card asks again: others may have put the member into a first one meanwhile.
    list.then(
      zones => zones.length || this.forgetZones(),
      () => this.forgetZones(),
    );
    return list;
  }
}
