import { computed, effect, inject, type Signal } from '@angular/core';
import { GlobalStore } from '../../providers/global-store';
import { Realtime } from '../../providers/realtime';
import type { Zone } from '../../records/zones';

/**
 * Calls `heard` whenever something happens in a zone: a change of its record, its members or their roles, a card or a message, or
 * whatever was missed while the connection was broken. To be called while the page is made. `zone` must be read again then: when
 * somebody leaves, the others go on in another channel.
 */
export function onZoneNews(zone: Signal<Zone | null>, heard: () => void): void {
  const realtime = inject(Realtime);
  const { identity } = inject(GlobalStore);
  const channel = computed(() => zone()?.zone_websocket_channel);
  effect(onCleanup => {
    // A switch of identity ends everything that was listened to.
    identity();
    const name = channel();
    if (name) onCleanup(realtime.listen(name, 'chat_update', heard, again => again && heard()));
  });
}
