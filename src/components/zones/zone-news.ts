import { computed, effect, inject, type Signal } from '@angular/core';
import { GlobalStore } from '../../providers/global-store';
import { onReturning } from '../../providers/on-returning';
import { Realtime } from '../../providers/realtime';
import type { Zone } from '../../records/zones';

/**
 * Calls `heard` whenever something happens in a zone, or in one of several: a change of its record, its members or their roles, a
 * card or a message; and when something may have been missed, while the connection or the member was away. To be called while the
 * page is made. `zones` must be read again then: when somebody leaves, the others go on in another channel.
 */
export function onZoneNews(zones: Signal<Zone | readonly Zone[] | null>, heard: () => void): void {
  const realtime = inject(Realtime);
  const { identity } = inject(GlobalStore);
  const channels = computed(() =>
    [zones()]
      .flat()
      .flatMap(zone => zone?.zone_websocket_channel ?? [])
      .join(' '),
  );
  effect(onCleanup => {
    // A switch of identity ends everything that was listened to.
    identity();
    const stop = channels()
      .split(' ')
      .filter(Boolean)
      .map(channel => realtime.listen(channel, 'chat_update', heard, missed => missed && heard()));
    onCleanup(() => stop.forEach(leave => leave()));
  });
  onReturning(() => {
    if (channels()) heard();
  });
}
