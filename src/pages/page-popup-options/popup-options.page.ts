import { Component, computed, inject, input, type Signal, signal } from '@angular/core';
import { createOutline, exitOutline, notificationsOffOutline, notificationsOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { closing, type Needed } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import type { Id } from '../../records/common';
import type { ZoneStatus } from '../../records/zones';

/** What a member can do with a zone as a whole. Hands back whether it is muted now, or what the zone's page is to do. */
@Component({
  selector: 'page-popup-options',
  imports: [Icon],
  templateUrl: './popup-options.page.html',
  styleUrl: './popup-options.page.css',
})
export class PopupOptionsPage {
  readonly zone: Needed<Id> = input.required();
  /** Where the member stands in the zone. Until that is known there is nothing to choose. */
  readonly status = input<Signal<ZoneStatus | null>>(signal(null));
  /** Leaving is all that can be done. */
  readonly disabled = input(false);
  readonly close = closing<boolean | 'edit' | 'exit'>();

  private readonly api = inject(ZoneApi);
  private readonly overlays = inject(Overlays);
  protected readonly labels = inject(LanguagesProvider).section('POPUPOPTIONS');
  protected readonly icons = { createOutline, exitOutline, notificationsOffOutline, notificationsOutline };
  protected readonly isKnown = computed(() => this.status()() !== null);
  protected readonly muteStatus = computed(() => this.status()()?.mute ?? false);
  protected readonly isAdmin = computed(() => this.status()()?.role.includes('FOUNDER') ?? false);
  protected readonly isLeader = computed(() => this.status()()?.role.includes('LEADER') ?? false);

  protected readonly mute = once(async (muted: boolean) => {
    const { enabling_mute, enabling_unmute, OK: ok } = this.labels();
    try {
      await this.overlays.during(muted ? enabling_mute : enabling_unmute, () => this.api.setMuted(this.zone(), muted));
      await this.close(muted);
    } catch (error) {
      await this.close(!muted);
      await this.overlays.tellFailure(error, { ok });
    }
  });
}
