/*
 * Shows one profile with its cards and adds to `ProfilePage` what differs when the profile is the
 * one in use. `isMe` makes that choice by comparing ids: it decides where the picture comes from
 * and, together with the mode, whether a tap on it changes it or only views it. A change begins in
 * `viewImage`, which raises `editStatus`, and `next` lowers it again. Member and cards are loaded
 * by inherited methods.
 */
import { Component, computed, forwardRef, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { CardFeed } from '../../components/cards/card-feed';
import { CardList } from '../../components/cards/card-list';
import { CardPage } from '../../components/cards/card-page';
import { CARD_SERVICES } from '../../components/cards/card-services';
import { MEMBER_CARDS } from '../../components/cards/card-variants';
import { FilterStrip } from '../../components/hashtags/filter-strip';
import { DoneButton } from '../../components/layout/done-button';
import { EmptyList } from '../../components/layout/empty-list';
import { PageHeader } from '../../components/layout/page-header';
import { MemberCard } from '../../components/members/member-card';
import { ProfilePage } from '../../components/members/profile-page';
import { MEMBER_PROFILE } from '../../components/members/profile-variants';
import { TagBlock } from '../../components/members/tag-block';
import { OwnPicture } from '../../components/membership/own-picture';
import type { Needed } from '../../providers/navigation';
import { Uploads } from '../../providers/uploads';
import type { Id } from '../../records/common';
import type { PageHooks } from '../page-hooks';

/** The member or mask behind a card or comment. */
@Component({
  selector: 'page-profile-user',
  imports: [CardFeed, DoneButton, EmptyList, FilterStrip, IonContent, MemberCard, PageHeader, TagBlock],
  providers: [{ provide: CardPage, useExisting: forwardRef(() => ProfileUserPage) }, CARD_SERVICES, OwnPicture],
  templateUrl: './profile-user.page.html',
  styleUrl: '../../components/members/profile-page.css',
})
export class ProfileUserPage extends ProfilePage implements PageHooks {
  readonly id: Needed<Id> = input.required();

  private readonly ownPicture = inject(OwnPicture);
  private readonly uploads = inject(Uploads);

  /**
   * The arrow keeps `this`, so the list can call the inherited loader whenever it wants a page.
   */
  readonly list = new CardList(MEMBER_CARDS, (page, after) => this.loadCards(page, after));
  readonly look = signal(MEMBER_PROFILE).asReadonly();

  /** The identity in use looks at itself. */
  protected readonly isMe = computed(() => this.profile.me()?.id === this.id());
  /**
   * The own picture doesn't wait for the loaded record. Any other picture is undefined until the
   * record is there.
   */
  protected readonly picture = computed(() => (this.isMe() ? this.ownPicture.picture() : this.record()?.profile_image));
  /**
   * Being the same identity isn't enough: in a mode other than NORMAL the own picture can only be
   * viewed.
   */
  protected readonly canChangePicture = computed(() => this.isMe() && this.profile.me()?.user_mode === 'NORMAL');
  protected readonly editStatus = signal(false);

  ionViewWillEnter(): void {
    // Ionic calls this hook on every return to a kept page, so the flag is cleared each time and
    // not just once at creation.
    this.store.cardInteracted.set(false);
    this.askEarly();
  }

  protected load(): Promise<boolean> {
    return this.loadMember();
  }

  protected override viewImage(): void {
    // Pictures that can't be changed go to the inherited viewer, and nothing below runs for them.
    if (!this.canChangePicture()) return super.viewImage();
    this.editStatus.set(true);
    // Wrapped in an arrow so that `picture` is called on `uploads` and keeps its `this`.
    const upload = (picture: Blob) => this.uploads.picture(picture);
    // Not awaited, so this method returns while the change is still going on.
    void this.ownPicture.change({ uploading: this.labels()['updating_your_profile'], upload });
  }

  /** The new picture is saved already. */
  protected next(): void {
    this.editStatus.set(false);
  }
}
