/*
 * Edits an existing zone with the shared zone form. The record and tags given by the opener become
 * the draft that fills the form, and the same draft later serves to tell which fields the member
 * has really changed. On saving, the zone is read again and those changes are laid over its
 * present state.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ZoneActions } from '../../components/zones/zone-actions';
import { changedOn, draftOf } from '../../components/zones/zone-draft';
import { ZoneForm } from '../../components/zones/zone-form';
import { EDIT_ZONE } from '../../components/zones/zone-form-variants';
import { ZoneApi, type ZoneDraft } from '../../providers/api/zone-api';
import { GlobalStore } from '../../providers/global-store';
import { Menu } from '../../providers/menu';
import { closing, type Needed } from '../../providers/navigation';
import type { ZoneHashtag } from '../../records/hashtags';
import type { Zone } from '../../records/zones';
import type { PageHooks } from '../page-hooks';

/** Lets founders and leaders change their zone. */
@Component({
  selector: 'page-edit-zone',
  imports: [ZoneForm],
  template: `<zone-form [variant]="variant" [draft]="draft()" [isPublic]="isPublic()" [send]="updateZone" />`,
})
export class EditZonePage implements PageHooks {
  readonly zone: Needed<Zone> = input.required();
  readonly tags: Needed<readonly ZoneHashtag[]> = input.required();

  private readonly actions = inject(ZoneActions);
  private readonly api = inject(ZoneApi);
  private readonly menu = inject(Menu);
  private readonly close = closing();
  protected readonly variant = EDIT_ZONE;
  /**
   * Stays the state at opening, as it rests on the inputs and not on what is typed.
   */
  protected readonly draft = computed(() => draftOf(this.zone(), this.tags()));
  protected readonly isPublic = computed(() => this.zone().zone_type === 'PUBLIC');

  constructor() {
    inject(GlobalStore).cardInteracted.set(false);
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
  }

  /** Several people lead a zone: what the others have changed since the page was opened stays. */
  protected readonly updateZone = async (draft: ZoneDraft) => {
    const { id } = this.zone();
    // Read at the moment of saving, since the inputs may be older than another leader's changes.
    const [zone, tags] = await Promise.all([this.api.zone(id), this.api.hashtags(id)]);
    // Takes the present state, the one at opening and the one written, in this order. The two
    // fields after the spread win over it and come from the fresh record: "2030-01-31 00:00:00" is
    // sent as "2030-01-31", and a missing date as null.
    await this.api.update(id, {
      ...changedOn(draftOf(zone, tags), this.draft(), draft),
      expires_at: zone.expires_at?.split(' ')[0] ?? null,
      zone_type: zone.zone_type,
    });
    // Reached only when the update has succeeded; a failure goes to the form.
    this.actions.changed(id);
    // By then the member may have gone back already.
    return () => this.close();
  };
}
