import { inject, Injectable, signal } from '@angular/core';
import { appVersion } from '../device/app-version';
import { connectionBack, isOffline, onReturn } from '../device/network';
import { endLaunchPicture, preparePhoneFrame } from '../device/phone-frame';
import { askForPush } from '../device/push';
import { wait } from '../device/waiting';
import { Analytics } from '../providers/analytics';
import { Api } from '../providers/api/api';
import { CardApi } from '../providers/api/card-api';
import { CommunitySettings } from '../providers/community-settings';
import { ConnectionAlerts } from '../providers/connection-alerts';
import { FirstPage } from '../providers/first-page';
import { GlobalStore } from '../providers/global-store';
import { LanguagesProvider } from '../providers/languages';
import { Navigation, type PageName } from '../providers/navigation';
import { Overlays } from '../providers/overlays';
import { ProfileService } from '../providers/profile';
import { FirstRequests } from '../providers/api/first-requests';
import { PromptApi } from '../providers/api/prompt-api';
import { SessionService } from '../providers/session';
import { showTabIcon } from '../theme/edition';
import { moveFocusWithPages } from './ionic';

const SESSION_CHECK_TIMEOUT_MS = 12_000;
/** Of a request for it. Then there is time for a second one. */
const FIRST_TRY_MS = 6000;
/** A quick start shows no waiting page; it would only flicker. */
const WAITING_PAGE_DELAY_MS = 300;
/** So long the home timeline waits for its cards and prompts, to draw them together: nothing is pushed away then. */
const FEED_TIMEOUT_MS = 300;
const PREPARATIONS_DELAY_MS = 1000;

/** Leads from the start of the app to its first real page. All requests leave at once; only what that page needs is waited for. */
@Injectable({ providedIn: 'root' })
export class StartUp {
  private readonly analytics = inject(Analytics);
  private readonly api = inject(Api);
  private readonly cards = inject(CardApi);
  private readonly connection = inject(ConnectionAlerts);
  private readonly firstPage = inject(FirstPage);
  private readonly firstRequests = inject(FirstRequests);
  private readonly languages = inject(LanguagesProvider);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  private readonly prompts = inject(PromptApi);
  private readonly session = inject(SessionService);
  private readonly settings = inject(CommunitySettings);
  private readonly store = inject(GlobalStore);

  private labels!: Promise<unknown>;
  private page!: Promise<PageName>;

  readonly waiting = signal(false);

  /** Sends the requests of the first page before the app has drawn anything. */
  async ask(): Promise<void> {
    this.labels = this.languages.restore();
    const isSignedIn = await this.session.restore();
    this.page = isSignedIn ? this.choosePage() : Promise.resolve('Onboarding01Page');
  }

  async run(): Promise<void> {
    void endLaunchPicture();
    const waiting = setTimeout(() => this.waiting.set(true), WAITING_PAGE_DELAY_MS);
    void this.settings.load();
    void preparePhoneFrame().then(askForPush);
    this.connection.watch();

    const [page] = await Promise.all([this.page, this.labels]);
    await this.navigation.setRoot(page);
    moveFocusWithPages();
    clearTimeout(waiting);
    this.waiting.set(false);
    this.store.started.set(true);
    void this.firstRequests.keep();
    setTimeout(() => this.prepare(), PREPARATIONS_DELAY_MS);
    // A browser on the server's own machine calls itself offline as soon as the Wi-Fi is off.
    if (!this.session.signedIn && isOffline() && !this.languages.haveCome) await this.connection.tell('offline');
  }

  /** What can wait until the first page is there. */
  private prepare(): void {
    showTabIcon();
    const ready = Promise.all([this.overlays.prepare(), this.navigation.prepareOverlays()]);
    ready.catch(error => console.warn('The overlays come with their first use', error));
  }

  /** Asks until the server has said whether the stored session still holds. */
  private async choosePage(): Promise<PageName> {
    do {
      try {
        return await this.check();
      } catch (error) {
        console.warn('The session could not be checked', error);
      }
      // It may be back before the member has read that it went away.
      let isBack = false;
      const stop = onReturn(() => (isBack = true));
      // In a browser even the alert comes from the server; without it the app just tries again.
      const answer = await this.connection.tell(isOffline() ? 'offline' : 'silent').catch(() => 'cancel');
      stop();
      if (answer === 'cancel' && !isBack) await connectionBack(SESSION_CHECK_TIMEOUT_MS);
      void this.settings.load();
      void this.languages.localization();
    } while (await this.session.restore());
    return 'Onboarding01Page';
  }

  private async check(): Promise<PageName> {
    const limit = new AbortController();
    const timer = setTimeout(() => limit.abort(), SESSION_CHECK_TIMEOUT_MS);
    const patience = { signal: limit.signal, timeout: FIRST_TRY_MS };
    try {
      const version = await appVersion();
      // Asked for together; what comes counts only once the session has proved valid.
      const { profile, home } = this.api.askAhead(() => ({
        profile: this.profile.read(patience),
        home: Promise.allSettled([
          this.cards.feed(1, version),
          this.prompts.flashCards(version),
          this.prompts.quizCards(),
        ]),
      }));
      profile.catch(() => undefined);
      const isValid = await this.session.check(patience);
      this.analytics.track('Token validation api call - device id - ');
      if (!isValid) return 'Onboarding01Page';
      await this.profile.take(await profile);
      await Promise.race([home, wait(FEED_TIMEOUT_MS)]);
      return await this.firstPage.of(await profile);
    } finally {
      clearTimeout(timer);
    }
  }
}
