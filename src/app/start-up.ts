import { inject, Injectable, signal } from '@angular/core';
import { appVersion } from '../device/app-version';
import { connectionBack, isOffline } from '../device/network';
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
import { PromptApi } from '../providers/api/prompt-api';
import { SessionService } from '../providers/session';
import { moveFocusWithPages } from './ionic';

const PATIENCE = 12_000;
/** A quick start shows no waiting page; it would only flicker. */
const QUICK = 300;
/** So long the home timeline waits for what it shows: drawn at once, nothing pushes anything else away. */
const TOGETHER = 300;
const AFTER_THE_FIRST_PAGE = 1000;

/** From the first moment to the first real page. Whatever can be asked for early is, and only what that page needs is waited for. */
@Injectable({ providedIn: 'root' })
export class StartUp {
  private readonly analytics = inject(Analytics);
  private readonly api = inject(Api);
  private readonly cards = inject(CardApi);
  private readonly connection = inject(ConnectionAlerts);
  private readonly firstPage = inject(FirstPage);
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

  /** What the first page needs is on its way before there is anything to show it on. */
  async ask(): Promise<void> {
    this.labels = this.languages.restore();
    const isSignedIn = await this.session.restore();
    this.page = isSignedIn ? this.choosePage() : Promise.resolve('Onboarding01Page');
  }

  async run(): Promise<void> {
    void endLaunchPicture();
    const waiting = setTimeout(() => this.waiting.set(true), QUICK);
    void this.settings.load();
    void preparePhoneFrame().then(askForPush);
    this.connection.watch();

    const [page] = await Promise.all([this.page, this.labels]);
    await this.navigation.setRoot(page);
    moveFocusWithPages();
    clearTimeout(waiting);
    this.waiting.set(false);
    this.store.started.set(true);
    setTimeout(() => this.prepareOverlays(), AFTER_THE_FIRST_PAGE);
    if (!this.session.signedIn && isOffline()) await this.connection.tell('offline');
  }

  private prepareOverlays(): void {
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
      // In a browser even the alert comes from the server; without it the app just tries again.
      const answer = await this.connection.tell(isOffline() ? 'offline' : 'silent').catch(() => 'cancel');
      if (answer === 'cancel') await connectionBack(PATIENCE);
      void this.settings.load();
      void this.languages.localization();
    } while (await this.session.restore());
    return 'Onboarding01Page';
  }

  private async check(): Promise<PageName> {
    const limit = new AbortController();
    const timer = setTimeout(() => limit.abort(), PATIENCE);
    try {
      const version = await appVersion();
      // Asked for together; what comes counts only once the session has proved valid.
      const { profile, home } = this.api.askAhead(() => ({
        profile: this.profile.read(limit.signal),
        home: Promise.allSettled([
          this.cards.feed(1, version),
          this.prompts.flashCards(version),
          this.prompts.quizCards(),
        ]),
      }));
      profile.catch(() => undefined);
      const session = await this.session.check(limit.signal);
      this.analytics.track('Token validation api call - device id - ');
      if (session !== 'valid') return 'Onboarding01Page';
      await this.profile.take(await profile);
      await Promise.race([home, wait(TOGETHER)]);
      return await this.firstPage.of(await profile);
    } finally {
      clearTimeout(timer);
    }
  }
}
