import { inject, Injectable } from '@angular/core';
import type { PendingAction } from '../records/notifications';
import { Api } from './api/api';
import { messageOf } from './api/failure';
import { Navigation } from './navigation';
import { Overlays } from './overlays';

/** What waits for the member since the sign-in, such as the zone of an accepted invitation. */
@Injectable({ providedIn: 'root' })
export class PendingActions {
  private readonly api = inject(Api);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);

  /** Whoever looks at something else by the time of the answer stays there; the next feed asks again. */
  async openNext(isWanted: () => boolean): Promise<void> {
    try {
      const { action, data } = await this.api.get<PendingAction>('/user/pending_actions/next');
      if (action === 'LOAD_ZONE' && data && isWanted())
        await this.navigation.push('ZoneTimelinePage', { id: data.id, pending: true });
    } catch (error) {
      // Without an answer nothing is lost: the next feed asks again. Told now, it would seem to be about the card just sent.
      if (messageOf(error)) await this.overlays.tellFailure(error);
    }
  }

  /** The zone stands open. A failure opens it once more, with the next feed. */
  async clear(): Promise<void> {
    await this.api.get('/user/pending_actions/first/clear').catch(() => undefined);
  }
}
