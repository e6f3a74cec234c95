import { inject, Injectable } from '@angular/core';
import { EventLog } from '../../providers/event-log';
import { GlobalStore } from '../../providers/global-store';
import { ProfileService } from '../../providers/profile';
import type { Story } from '../../records/card';
import { CardPage } from './card-page';
import type { CardAction } from './card-variants';

/** Logs what members do with cards, and tells other lists when they have to be read again. */
@Injectable()
export class CardEvents {
  private readonly eventLog = inject(EventLog);
  private readonly page = inject(CardPage);
  private readonly profile = inject(ProfileService);
  private readonly store = inject(GlobalStore);

  /** Never awaited: the profile may have to come first, and no tap waits for that. */
  async log(event: string, { id, title }: Story): Promise<void> {
    try {
      const me = this.profile.me() ?? (await this.profile.load());
      this.eventLog.log(event, { content_type: 'card', item_id: id, item_name: title, user_id: me.id });
    } catch {
      // Only this event is lost.
    }
  }

  /** After some actions, other lists read themselves again when they appear. */
  succeeded(action: CardAction): void {
    if (this.page.variant.marks.includes(action)) this.store.cardInteracted.set(true);
  }
}
