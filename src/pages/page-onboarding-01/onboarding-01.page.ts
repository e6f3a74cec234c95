import { Component, computed, DestroyRef, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { arrowForward, createOutline } from 'ionicons/icons';
import { AppConfig, editionPictures } from '../../editions/app-config';
import { Icon } from '../../components/layout/icon';
import { passFocus } from '../../components/layout/pass-focus';
import { pushToken } from '../../device/push';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { Analytics } from '../../providers/analytics';
import { CommunitySettings } from '../../providers/community-settings';
import { controlNames } from '../../providers/control-names';
import { messageOf } from '../../providers/api/failure';
import { FirstPage } from '../../providers/first-page';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import { Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { openAddress } from '../../providers/open-address';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { SessionService } from '../../providers/session';
import { SignInApi, type SignedIn } from '../../providers/api/sign-in-api';
import { isOn } from '../../records/common';
import { randomName } from '../../text/random-name';
import { isEmail, isEmailOrPhone, looksLikePhone, userName, withoutLeadingZero } from '../../text/identifier';
import type { PageHooks } from '../page-hooks';

/** Signing in takes two steps: who somebody is, then the code that was sent there together with the terms. */
@Component({
  selector: 'page-onboarding-01',
  imports: [IonContent, Icon, SafeHtmlPipe],
  templateUrl: './onboarding-01.page.html',
  styleUrl: './onboarding-01.page.css',
})
export class Onboarding01Page implements PageHooks {
  private readonly analytics = inject(Analytics);
  private readonly api = inject(SignInApi);
  private readonly destroyed = inject(DestroyRef);
  private readonly firstPage = inject(FirstPage);
  private readonly languages = inject(LanguagesProvider);
  private readonly menu = inject(Menu);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  private readonly session = inject(SessionService);
  private readonly settings = inject(CommunitySettings);
  protected readonly names = controlNames();
  protected readonly store = inject(GlobalStore);
  protected readonly labels = this.languages.section('LOGIN');

  protected readonly hasSlogan = AppConfig.hasSlogan;
  protected readonly pictures = editionPictures;
  protected readonly release_version = AppConfig.releaseVersion;
  protected readonly icons = { arrowForward, createOutline };

  protected readonly userEmail = signal('');
  protected readonly inviteCode = signal('');
  protected readonly checked = signal(false);
  protected readonly confirmed = signal(false);
  protected readonly submitAttempt = signal(false);
  protected readonly errorStatus = signal(false);
  /** Known only once the server has answered for a phone number. */
  protected readonly userExist = signal(false);
  protected readonly isPhone = computed(() => this.store.isMobileConfig() && looksLikePhone(this.userEmail()));

  protected readonly placeholder = computed(
    () => this.labels()[this.store.isMobileConfig() ? 'enter_email_phone' : 'email_place_holder'],
  );
  private readonly valid = computed(() =>
    this.store.isMobileConfig() ? isEmailOrPhone(this.userEmail()) : isEmail(this.userEmail()),
  );

  protected readonly identifierError = computed(() => {
    if (!this.submitAttempt() || this.valid()) return '';
    const labels = this.labels();
    if (this.store.isMobileConfig()) return this.userEmail() ? labels['email_phone_error'] : labels['required'];
    return this.userEmail() ? labels['invalid_email'] : labels['no_email'];
  });

  private deviceTkn: string | undefined;
  private readonly requestId = randomName();
  /** The identifier's or the code's, whichever is asked for. */
  private readonly entry = viewChild<ElementRef<HTMLInputElement>>('entry');
  private readonly passFocus = passFocus();

  constructor() {
    void pushToken().then(token => (this.deviceTkn = token || undefined));
    // Whoever has just logged out has a language already.
    if (!this.store.logout()) void this.set_language();
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
    this.analytics.track('Login page view');
  }

  private async set_language(): Promise<void> {
    // On a slow line the question may come late. Whoever is typing by then has understood the page.
    await this.settings.load();
    if (this.store.native_languages().length < 2) return;
    await this.navigation.prepareOverlays('PopupLanguagePage');
    if (!this.userEmail()) await this.navigation.popover('PopupLanguagePage', {}, { closesWith: this.destroyed });
  }

  /** Takes the identifier as it is being typed. */
  protected inputWatch(typed: string): void {
    this.userEmail.set(this.store.isMobileConfig() ? withoutLeadingZero(typed) : typed);
    // On a slow line the code for a mistyped address may still be under way.
    this.requestCode = this.codeRequest();
  }

  protected editEmailId(): void {
    this.submitAttempt.set(false);
    this.confirmed.set(false);
    this.passFocus(this.entry);
  }

  /** The first step, for phone numbers as well: a code is sent there. */
  protected async verifyEmail(): Promise<void> {
    this.analytics.track('User invite request view');
    this.submitAttempt.set(true);
    // Keyboards leave a blank behind an address that they have suggested.
    this.userEmail.update(typed => typed.trim());
    this.confirmed.set(this.valid());
    this.passFocus(this.entry);
    await this.requestCode();
  }

  private requestCode = this.codeRequest();

  private codeRequest() {
    return this.onceTold(async () => {
      const identifier = this.userEmail();
      const answer = await this.api.requestCode(this.confirmed() ? this.userName() : undefined);
      if (identifier !== this.userEmail()) return;
      this.userExist.set(this.isPhone() && isOn(answer.is_user_exists));
      this.checked.set(isOn(answer.is_profile_complete));
    });
  }

  /** The second step: the code opens the account. */
  protected async next(): Promise<void> {
    const labels = this.labels();
    if (!this.checked()) {
      return this.overlays.tell(labels['agree_alert_message'], { ok: labels['OK'], closesOutside: true });
    }
    this.analytics.track('Entered invite code');
    const code = this.inviteCode();
    this.errorStatus.set(!code);
    if (!code) return;
    await this.signIn(code);
  }

  private readonly signIn = this.onceTold((code: string) =>
    this.overlays.during(`${this.labels()['logging_you']} ${this.store.name()}`, async () => {
      const answer = this.api.signIn(this.userName(), code, this.deviceTkn, this.requestId);
      this.inviteCode.set('');
      try {
        await this.enter(await answer);
      } catch (error) {
        // Where an answer got lost, the code still works for this page.
        if (!messageOf(error)) this.inviteCode.set(code);
        throw error;
      }
    }),
  );

  protected readonly forGotCode = this.onceTold(async () => {
    this.analytics.track('Forgot password');
    await this.overlays.tell(await this.api.forgotCode(this.userName()), { ok: this.labels()['OK'] });
  });

  protected openUrl(document: 'privacy' | 'terms'): void {
    const address = document === 'privacy' ? AppConfig.privacyUrl : AppConfig.termsUrl;
    void openAddress(address, AppConfig.legalPagesOpen.atSignIn);
  }

  private async enter(answer: SignedIn): Promise<void> {
    this.analytics.track('Device Id - ');
    const analytics = this.startAnalytics();
    await this.session.begin(answer.token, answer.is_profile_complete);
    // The member may have chosen another language on another phone.
    this.languages.tellServerLater();
    const page = await this.firstPage.of(answer);
    if (page === 'TabsPage') {
      const { id } = await this.profile.load();
      void analytics.then(() => this.analytics.identify(id));
    }
    await this.navigation.setRoot(page);
  }

  private async startAnalytics(): Promise<void> {
    try {
      await this.analytics.init(await this.api.analyticsToken());
    } catch (error) {
      // A lost answer keeps nobody from going on.
      if (messageOf(error)) await this.overlays.tellFailure(error, { ok: this.labels()['OK'] });
    }
  }

  private userName(): string {
    return userName(this.userEmail(), this.isPhone());
  }

  /** A second tap sends nothing while the same is under way. What fails is told. */
  private onceTold<Args extends unknown[]>(work: (...args: Args) => Promise<void>) {
    return once((...args: Args) =>
      work(...args).catch(error => this.overlays.tellFailure(error, { ok: this.labels()['OK'] })),
    );
  }
}
