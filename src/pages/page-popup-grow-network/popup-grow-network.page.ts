/*
 * Explains the following of tags and closes on the button, storing the member's wish not to see it
 * again if the box was ticked. The tick is held in a signal until the button is pressed, so
 * ticking alone sends nothing. The server is told first, then the local profile is brought into
 * line, and then the popup closes. If one of these steps fails, a toast says so.
 */
import { Component, inject, input, signal } from '@angular/core';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { LanguagesProvider } from '../../providers/languages';
import { closing } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';

/** Tells why it is worth following #tags. Where the app says so unasked, members can put an end to it. */
@Component({
  selector: 'page-popup-grow-network',
  imports: [SafeHtmlPipe],
  template: `
    <h2 class="popover-title">{{ labels()['grow_your_network'] }}</h2>
    <p>
      <strong>{{ labels()['follow_tags'] }}</strong>&ngsp;<span
        [innerHTML]="labels()['to_connect_with'] | safehtml"
      ></span>
    </p>
    <button type="button" class="button" [disabled]="next.busy()" (click)="next()">{{ labels()['got_it'] }}</button>
    @if (isCheckbox()) {
      <label>
        {{ labels()['dont_show_this_again'] }}
        <input type="checkbox" [checked]="checked()" (change)="checked.set(box.checked)" #box />
      </label>
    }
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: 12px;
      padding: 0 20px 16px;
      text-align: center;
    }
    h2 {
      text-transform: uppercase;
    }
    p {
      font: var(--type-body);
    }
    label {
      display: flex;
      align-items: center;
      gap: 12px;
      min-height: 44px;
      font: var(--type-second);
    }
  `,
})
export class PopupGrowNetworkPage {
  /** It came by itself, and need not come again. */
  readonly isCheckbox = input(false);
  /**
   * Carries no result: whoever opened the popup learns that it has closed, not whether the box was
   * ticked.
   */
  readonly close = closing();

  private readonly api = inject(HashtagApi);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  protected readonly labels = inject(LanguagesProvider).section('POPUPGROWNETWORK');
  /**
   * Stays false where the checkbox isn't offered, so the button then just closes.
   */
  protected readonly checked = signal(false);

  protected readonly next = once(async () => {
    try {
      // Awaited before closing: a failed request skips the close, and the member can press the
      // button again with the tick still set.
      if (this.checked()) await this.stop();
      await this.close();
    } catch (error) {
      // Not awaited, so the button's action ends without waiting for the toast.
      void this.overlays.toastFailure(error, { position: 'top' });
    }
  });

  private async stop(): Promise<void> {
    // Comes before the local change, so a failed request leaves the profile as it was.
    await this.api.stopGrowing();
    const me = this.profile.me();
    // Passes on a copy of the profile with this one field changed. Without a loaded profile there
    // is nothing to update, and the server knows already.
    if (me) await this.profile.take({ ...me, is_grow_ur_network_popup_on: 0 });
  }
}
