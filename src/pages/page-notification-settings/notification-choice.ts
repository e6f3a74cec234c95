import { computed, inject, Injectable, signal } from '@angular/core';
import { NotificationApi, type NotificationConfig } from '../../providers/api/notification-api';
import { MemberState } from '../../providers/member-state';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { isOn } from '../../records/common';

/** What the member wants to hear of. Saving goes on after the page was left, and whoever comes back finds what they chose. */
@Injectable({ providedIn: 'root' })
export class NotificationChoice {
  private readonly api = inject(NotificationApi);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  /** Chosen, and not yet in the profile. */
  private readonly chosen = signal<NotificationConfig | null>(null);

  constructor() {
    inject(MemberState).onDrop(() => this.chosen.set(null));
  }

  /** Null until the profile has come. */
  readonly current = computed<NotificationConfig | null>(() => {
    const me = this.profile.me();
    const saved = me?.notification_config;
    return (
      this.chosen() ??
      (me && { all_cards_in_my_feed: isOn(saved?.all_cards_in_my_feed), my_cards_only: isOn(saved?.my_cards_only) })
    );
  });

  save(config: NotificationConfig): void {
    this.chosen.set(config);
    void this.send();
  }

  /** One after the other, so that the latest choice is the one that stays. */
  private readonly send = once(async () => {
    let sent: NotificationConfig | null = null;
    while (this.chosen() && this.chosen() !== sent) {
      sent = this.chosen();
      try {
        await this.api.configure(sent!);
      } catch (error) {
        if (this.chosen() !== sent) continue;
        this.chosen.set(null);
        // Only the answer may have got lost.
        void this.profile.load().catch(() => undefined);
        void this.overlays.tellFailure(error);
        return;
      }
      const isKnown = await this.profile.load().then(
        () => true,
        () => false,
      );
      if (isKnown && this.chosen() === sent) this.chosen.set(null);
    }
  });
}
