import { Component, computed, inject, linkedSignal } from '@angular/core';
import { chevronDown, chevronUp } from 'ionicons/icons';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import type { HashtagEntry } from '../../records/hashtags';
import { HashtagActions, IN_ZONE } from '../hashtags/hashtag-actions';
import { MoreChip } from '../hashtags/more-chip';
import { TagChips } from '../hashtags/tag-chips';
import { EditButton } from '../layout/edit-button';
import { Icon } from '../layout/icon';
import { OpenZone } from './open-zone';
import { ZoneActions } from './zone-actions';

const FIRST = 5;

/** The zone's #tags, to be followed with a tap. Whoever leads the zone edits them from here. */
@Component({
  selector: 'zone-tags',
  imports: [EditButton, Icon, MoreChip, TagChips],
  templateUrl: './zone-tags.html',
  styleUrl: './zone-tags.css',
  host: { class: 'card' },
})
export class ZoneTags {
  private readonly api = inject(ZoneApi);
  private readonly hashtags = inject(HashtagActions);
  private readonly zones = inject(ZoneActions);
  protected readonly zone = inject(OpenZone);
  protected readonly labels = inject(LanguagesProvider).section('ZONETIMELINE');
  protected readonly icons = { chevronDown, chevronUp };

  private readonly tags = computed(() => this.zone.tags() ?? []);
  private readonly hasNew = computed(() => this.tags().some(tag => tag.new));
  /** Opens by itself as soon as there is a new tag. */
  protected readonly isOpen = linkedSignal(() => this.hasNew());
  protected readonly showsAll = this.zone.showsAllTags;
  protected readonly more = computed(() => this.tags().length - FIRST);
  protected readonly shown = computed(() => (this.showsAll() ? this.tags() : this.tags().slice(0, FIRST)));

  protected tapToView(): void {
    if (this.isOpen()) void this.clearZoneHashTags();
    else if (this.zone.leads() && !this.tags().length) this.edit();
    else this.isOpen.set(true);
  }

  protected edit(): void {
    const zone = this.zone.record();
    if (zone) void this.zones.edit(zone, this.zone.tags());
  }

  protected selectZoneHashTag(tag: HashtagEntry): void {
    void this.hashtags.toggle(this.zone, tag, IN_ZONE(this.zone.id()));
  }

  /** What the member has seen is no longer new. When that can't be stored, the marks come back with the next load. */
  private async clearZoneHashTags(): Promise<void> {
    this.isOpen.set(false);
    if (!this.hasNew()) return;
    try {
      await this.api.clearNewTags(this.zone.id());
      await this.zone.loadTags();
    } catch {
      // Nothing was lost.
    }
  }
}
