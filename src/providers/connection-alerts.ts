import { inject, Injectable } from '@angular/core';
import { onConnectionLost } from '../device/network';
import { LanguagesProvider } from './languages';
import { once } from './once';
import { Overlays } from './overlays';

type ConnectionTrouble =
  /** The app started without a connection; the member may leave it at that. */
  | 'offline'
  /** The connection went away later. */
  | 'lost'
  /** The server doesn't answer, and nothing goes on without it. */
  | 'silent';

/** Tells the member that the connection is missing: one alert at a time, whoever has noticed it. */
@Injectable({ providedIn: 'root' })
export class ConnectionAlerts {
  private readonly languages = inject(LanguagesProvider);
  private readonly overlays = inject(Overlays);

  /** From now on, as long as the app runs. */
  watch(): void {
    onConnectionLost(() => void this.tell('lost'));
  }

  /** Resolves with what the member wants to happen now. */
  readonly tell = once(async (trouble: ConnectionTrouble): Promise<'retry' | 'cancel'> => {
    const { no_internet: title, reconnect: message, retry, cancel } = this.languages.noInternet();
    if (trouble === 'offline') {
      const answer = await this.overlays.ask({ title, message, buttons: { cancel, retry }, closesOutside: true });
      return answer ?? 'cancel';
    }
    await this.overlays.ask({ title, message, buttons: { retry }, closesOutside: trouble === 'lost' });
    return 'retry';
  });
}
