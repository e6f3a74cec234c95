/*
 * Shows the member's card and handles the taps on the menu's entries. The card's values are
 * computed from the shared profile and the language sections, so nothing is copied here that could
 * go stale. The handlers wait for the menu to close and then hand over to navigation, invitations
 * or an address. Logging out is the one with conditions: it may stop halfway, and it reports back
 * to the member.
 */
import { Component, computed, inject } from '@angular/core';
import {
  chatbubbleEllipsesOutline,
  documentTextOutline,
  informationCircleOutline,
  languageOutline,
  logOutOutline,
  notificationsOutline,
  personAddOutline,
  personOutline,
  shieldCheckmarkOutline,
} from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { PersonPicture } from '../../components/layout/person-picture';
import { genderText } from '../../components/members/gender-text';
import { Invitations } from '../../components/members/invitations';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import { Navigation } from '../../providers/navigation';
import { openAddress } from '../../providers/open-address';
import { hasArrived } from '../../providers/on-its-way';
import { Overlays } from '../../providers/overlays';
import { spoken } from '../../providers/own-texts';
import { personName } from '../../providers/persons';
import { ProfileService } from '../../providers/profile';
import { SessionService } from '../../providers/session';
import { getMemberSince } from '../../text/ages';
import { AppConfig, editionPictures } from '../../editions/app-config';

const NOT_SENT = {
  english: 'Something is not sent yet. If you log out again, it will be lost.',
  hindi: 'कुछ अभी भेजा नहीं गया है। दोबारा लॉग आउट करने पर वह खो जाएगा।',
};

/** The member's own card and the ways to everything that isn't a tab. Each entry closes the menu first. */
@Component({
  selector: 'side-menu',
  imports: [Icon, PersonPicture],
  templateUrl: './side-menu.html',
  styleUrl: './side-menu.css',
})
export class SideMenu {
  private readonly invitations = inject(Invitations);
  private readonly languages = inject(LanguagesProvider);
  private readonly menu = inject(Menu);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly session = inject(SessionService);
  private readonly store = inject(GlobalStore);

  protected readonly icons = {
    about: informationCircleOutline,
    invites: personAddOutline,
    language: languageOutline,
    logout: logOutOutline,
    messages: chatbubbleEllipsesOutline,
    notifications: notificationsOutline,
    privacy: shieldCheckmarkOutline,
    profile: personOutline,
    terms: documentTextOutline,
  };
  private readonly genders = this.languages.section('MEMBERSHIP');
  protected readonly labels = this.languages.section('HAMBURGER');
  protected readonly oneView = spoken({ english: 'profile view', hindi: 'बार प्रोफ़ाइल देखी गई' });
  private readonly profile = inject(ProfileService);
  protected readonly member = this.profile.me;
  protected readonly isMasked = this.profile.isMasked;
  protected readonly nameOf = personName();
  /**
   * Empty parts drop out before the join: age 34 with an empty gender text gives "34", without a
   * stray comma. Before the profile is there, the age is undefined and the gender an empty string.
   */
  protected readonly fact = computed(() => {
    const { age, gender = '' } = this.member() ?? {};
    return [age, genderText(gender, this.genders())].filter(Boolean).join(', ');
  });
  protected readonly memberSince = computed(() => getMemberSince(this.member()?.member_since, this.labels()));
  /**
   * Counts as 0 as long as there is no profile or it carries no count.
   */
  protected readonly unread = computed(() => this.member()?.unread_messages_count ?? 0);
  /**
   * One language leaves nothing to choose, so it takes at least two.
   */
  protected readonly offersLanguages = computed(() => this.store.native_languages().length > 1);

  protected readonly pictures = editionPictures;
  /** An address on the community's own server says nothing to members. */
  protected readonly productName = AppConfig.productUrl.startsWith('/')
    ? AppConfig.appName
    : AppConfig.productUrl.replace(/^https?:\/\//, '');

  protected async openPage(
    page: 'AboutPage' | 'ChatListPage' | 'NotificationSettingsPage' | 'YourProfilePage',
  ): Promise<void> {
    await this.menu.close();
    // The empty object is the second argument; `fromMenu` belongs in the third.
    await this.navigation.push(page, {}, { fromMenu: true });
  }

  protected async sendInvites(): Promise<void> {
    await this.menu.close();
    await this.invitations.open('from hamburger via broadcast', true);
  }

  protected async setLanguage(): Promise<void> {
    await this.menu.close();
    await this.navigation.popover('PopupLanguagePage');
  }

  protected async openUrl(document: 'privacyPage' | 'termsPage'): Promise<void> {
    await this.menu.close();
    // Whatever isn't `privacyPage` leads to the terms, so a third kind of document needs a case of
    // its own here.
    const address = document === 'privacyPage' ? AppConfig.privacyUrl : AppConfig.termsUrl;
    await openAddress(address, AppConfig.legalPagesOpen.inMenu);
  }

  protected async openProduct(): Promise<void> {
    await this.menu.close();
    await openAddress(AppConfig.productUrl);
  }

  /**
   * Closing the menu stands outside the `try`: if that fails, no alert comes and the logout
   * doesn't begin.
   */
  protected async logout(): Promise<void> {
    await this.menu.close();
    // Taken before the wait starts, so that the check further down can tell whether the member has
    // moved on during it.
    const isAwaited = this.navigation.awaited();
    try {
      // False means only that something is still unsent. A logout given up because the member
      // turned back returns true as well, and so ends without a notice.
      const isSent = await this.overlays.during('Logging out ... ', async () => {
        if (!(await hasArrived())) return false;
        // Whoever has turned back meanwhile stays.
        if (!(await isAwaited())) return true;
        // The session ends before the root changes. If `logOut` rejects, `setRoot` is skipped and
        // the page stays as it was.
        await this.session.logOut();
        await this.navigation.setRoot('Onboarding01Page');
        return true;
      });
      if (!isSent) await this.overlays.tell(NOT_SENT);
    } catch {
      // Reached by a failure of any step in the `try`, the change of root included. An empty label
      // falls back to the reconnect text too, because of `||`.
      window.alert(this.labels()['logout_error'] || this.languages.noInternet().reconnect);
    }
  }
}
