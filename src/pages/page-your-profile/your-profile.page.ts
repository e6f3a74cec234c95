/*
 * Shows a profile with its cards, either the member's own or somebody else's. Which of the two is
 * settled on init and checked again in load, which then refreshes the own record in the background
 * or loads the other member. Edits live in an OwnEditing that the page provides and the form and
 * mask settings inside it share; next hands them over for saving. Switching the mask changes the
 * identity, loads its record and then refills the feed.
 */
import { Component, computed, forwardRef, inject, input, type OnInit, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { cameraOutline } from 'ionicons/icons';
import { CardFeed } from '../../components/cards/card-feed';
import { CardList } from '../../components/cards/card-list';
import { CardPage } from '../../components/cards/card-page';
import { CARD_SERVICES } from '../../components/cards/card-services';
import { OWN_PROFILE_CARDS } from '../../components/cards/card-variants';
import { FilterStrip } from '../../components/hashtags/filter-strip';
import { DoneButton } from '../../components/layout/done-button';
import { EditButton } from '../../components/layout/edit-button';
import { Icon } from '../../components/layout/icon';
import { EmptyList } from '../../components/layout/empty-list';
import { PageHeader } from '../../components/layout/page-header';
import { MemberCard } from '../../components/members/member-card';
import { ProfilePage } from '../../components/members/profile-page';
import { OTHERS_PROFILE, OWN_PROFILE } from '../../components/members/profile-variants';
import { TagBlock } from '../../components/members/tag-block';
import { OwnPicture } from '../../components/membership/own-picture';
import { SessionOver } from '../../providers/api/failure';
import { MembershipApi } from '../../providers/api/membership-api';
import { once } from '../../providers/once';
import { SessionService } from '../../providers/session';
import { isOn } from '../../records/common';
import type { TagGroup } from '../../records/hashtags';
import { sameMember } from '../../text/ids';
import type { PageHooks } from '../page-hooks';
import { EditForm } from './edit-form';
import { MaskSettings } from './mask-settings';
import { MaskSwitch } from './mask-switch';
import { OwnEditing } from './own-editing';
import { TagNetwork } from './tag-network';

/** The own profile, to be edited and masked; with the id of somebody else that member's. */
@Component({
  selector: 'page-your-profile',
  imports: [
    CardFeed,
    DoneButton,
    EditButton,
    EditForm,
    EmptyList,
    FilterStrip,
    Icon,
    IonContent,
    MaskSettings,
    MaskSwitch,
    MemberCard,
    PageHeader,
    TagBlock,
    TagNetwork,
  ],
  providers: [
    { provide: CardPage, useExisting: forwardRef(() => YourProfilePage) },
    CARD_SERVICES,
    OwnEditing,
    OwnPicture,
  ],
  templateUrl: './your-profile.page.html',
  styleUrl: '../../components/members/profile-page.css',
})
export class YourProfilePage extends ProfilePage implements OnInit, PageHooks {
  /**
   * Left empty, it means the own profile.
   */
  readonly id = input('');
  /** Asks to correct the date of birth. */
  readonly reset_dob = input(false);

  private readonly membership = inject(MembershipApi);
  private readonly ownPicture = inject(OwnPicture);
  protected readonly editing = inject(OwnEditing);
  private readonly session = inject(SessionService);
  protected readonly cameraOutline = cameraOutline;

  readonly list = new CardList(OWN_PROFILE_CARDS, (page, after) => this.loadCards(page, after));
  /** Decided once: putting the mask on doesn't change whose profile it is. */
  private readonly isOwn = signal(false);
  /**
   * Follows isOwn, so the look also changes if load finds out later that the id is the member's
   * own.
   */
  readonly look = computed(() => (this.isOwn() ? OWN_PROFILE : OTHERS_PROFILE));

  protected readonly me = this.profile.me;
  protected readonly isMasked = this.profile.isMasked;
  protected readonly picture = computed(() =>
    this.isOwn() ? this.ownPicture.picture() : this.record()?.profile_image,
  );
  /**
   * Undefined until the server answers. An answer of false then counts even if the record has an
   * avatar_name; without an answer, that name decides.
   */
  private readonly maskExists = signal<boolean | undefined>(undefined);
  /** Known from the record as a rule, before the server has said so. */
  protected readonly hasMask = computed(() => this.maskExists() ?? !!this.me()?.avatar_name);

  constructor() {
    super();
    this.store.cardInteracted.set(false);
  }

  ngOnInit(): void {
    // The own record may not be here yet, which leaves an id with nothing to be compared to. That
    // is why load compares again.
    this.isOwn.set(!this.id() || sameMember(this.id(), this.me()?.id));
    if (this.reset_dob()) void this.overlays.toast(this.labels()['please_reset_birthdate'], { position: 'top' });
  }

  protected async load(): Promise<boolean> {
    // After a switch of identity whose record got lost, nobody is known yet.
    if (!this.me() && !(await this.loadMe())) return false;
    // This can turn isOwn on but never off, so a profile opened as one's own stays so when a
    // different record is loaded.
    if (sameMember(this.id(), this.me()?.id)) this.isOwn.set(true);
    if (!this.isOwn()) return this.loadMember();
    // A tag that was tapped on another page may still be on its way.
    Promise.resolve(this.hashtags.answered())
      .then(() => this.profile.load())
      .catch(() => undefined);
    // Not waited for. A failure leaves maskExists as it was, and hasMask goes on with what it had.
    this.membership.avatarExists().then(
      ({ is_exists }) => this.maskExists.set(isOn(is_exists)),
      () => undefined,
    );
    // The known record is enough to go on with; the refresh above changes the page through its
    // signals when it comes.
    return true;
  }

  /**
   * Tells whether the own record has come. A failure is dealt with in here, so load just stops on
   * false.
   */
  private async loadMe(): Promise<boolean> {
    const { getting_your_profile, oops, profile_not_found, OK: ok } = this.labels();
    try {
      await this.overlays.unlessQuick(getting_your_profile, this.profile.load());
      return true;
    } catch (error) {
      // An ended session gets no message and no later attempt from this page.
      if (error instanceof SessionOver) return false;
      this.tryLater(error);
      // The page itself says that nothing has come, once the first words are gone.
      if (this.isLost()) return false;
      // Without an id there was no other member to show, so the page stays and says that the
      // profile wasn't found. With an id the failure is told first and the page is then left.
      if (!this.id()) {
        void this.overlays.tell(profile_not_found, { title: oops, ok });
        return false;
      }
      await this.overlays.tellFailure(error, { ok });
      // The member may have gone elsewhere while the message was open, and a pop would then close
      // a different page.
      if (this.isInFront) void this.navigation.pop();
      return false;
    }
  }

  protected editProfile(): void {
    this.editing.editProfile();
    // Handed over as a function, so the button can be looked up after the change made above has
    // been drawn.
    this.focusNext(() => this.element.querySelector('edit-form button, mask-settings button'));
  }

  protected next(): void {
    // The one thing that keeps the member here without an alert.
    this.element.querySelector('edit-form .company')?.scrollIntoView({ block: 'center' });
    // It tells its own failures, so the promise can be dropped here.
    void this.editing.next();
  }

  protected changePicture(): void {
    const { updating_your_profile: uploading, OK: ok } = this.labels();
    void this.ownPicture.change({ uploading, ok });
  }

  /** Puts the mask on or off. */
  protected readonly avatarStatus = once(async (): Promise<void> => {
    const { switching_mode, alert: title, you_dont_have_an_avatar_setup, OK: ok } = this.labels();
    try {
      const isDone = await this.overlays.during(switching_mode, async () => {
        // A false here means that no switch took place. The record isn't loaded again then, and
        // the code goes on to needsMask below.
        if (!(await this.session.toggleIdentity())) return false;
        await this.profile.load();
        return true;
      });
      // The cards shown so far were fetched under the former identity, so the feed starts again,
      // after the new record is in.
      if (isDone) return void this.feed.first();
    } catch (error) {
      // The switch can succeed and the loading of the record still fail. The page counts as lost
      // just when no record is left; otherwise it stays and the failure is told.
      this.isLost.set(!this.me());
      if (this.isLost()) this.tryLater(error);
      await this.overlays.tellFailure(error, { ok });
      return;
    }
    // Set before the message, so the page already asks for a mask while the message is open. It is
    // kept outside this page, with the unsaved edits, and goes when they are forgotten.
    this.editing.needsMask.set(true);
    await this.overlays.tell(you_dont_have_an_avatar_setup, { title, ok });
  });

  protected editTags(tagsSegment: TagGroup): void {
    // Opens the same tab as popupGrowNetwork, with the group to show there.
    void this.navigation.push('TabsPage', { selectedTab: 2, tagsSegment });
  }

  protected popupGrowNetwork(): void {
    void this.navigation.push('TabsPage', { selectedTab: 2 });
  }
}
