import { computed, effect, inject, Injectable, signal } from '@angular/core';
import { following } from './following';
import { onReturning } from './on-returning';
import { Overlays } from './overlays';
import { ProfileService } from './profile';
import { Realtime } from './realtime';

interface News {
  meta?: { action?: string };
  data?: { message?: string };
}

/** What the server tells the signed-in member while the app is open: new counts, and now and then a line to read. */
@Injectable({ providedIn: 'root' })
export class MemberNews {
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  private readonly realtime = inject(Realtime);
  private readonly channel = computed(() => this.profile.me()?.user_websocket_channel);
  private readonly shown = signal(0);
  private readonly looks = signal(0);

  /** Rises with every line shown. */
  readonly toasts = this.shown.asReadonly();
  /** Rises whenever something has happened to the member: a message has come, was read on another phone, or has gone again. */
  readonly changes = this.looks.asReadonly();

  constructor() {
    effect(onCleanup => {
      const channel = this.channel();
      // Counts may have changed while nobody told of it.
      if (channel) onCleanup(this.realtime.listen<News>(channel, 'auto', news => this.heard(news), this.refresh));
    });
    onReturning(this.refresh);
  }

  private heard({ meta, data }: News): void {
    if (meta?.action === 'TOAST') {
      void this.overlays.toast(data?.message ?? '', { position: 'top' });
      this.shown.update(count => count + 1);
    }
    void this.refresh();
  }

  private readonly refresh = following(
    async () => {
      await this.profile.load();
      this.looks.update(count => count + 1);
    },
    () => !!this.channel(),
  );
}
