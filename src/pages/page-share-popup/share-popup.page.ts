/*
 * Sends a card or an invitation out by the chosen channel. `share` first settles which of the two
 * it is, builds the text with `card` or `invitation` and hands it to `shareVia`. It then closes
 * the popup and only afterwards acts on the outcome: a shared card is counted, and a missing app
 * is reported through the overlays.
 */
import { Component, inject, input } from '@angular/core';
import {
  arrowRedoOutline,
  logoFacebook,
  logoInstagram,
  logoTwitter,
  logoWhatsapp,
  mailOutline,
  repeatOutline,
} from 'ionicons/icons';
import { AppConfig } from '../../editions/app-config';
import { Icon } from '../../components/layout/icon';
import { platformName } from '../../device/platform';
import { type SharedText, type ShareWay, shareVia } from '../../device/share';
import { closing } from '../../providers/navigation';
import { CardApi } from '../../providers/api/card-api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Overlays } from '../../providers/overlays';
import type { MemberProfile } from '../../records/members';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import type { LabelName } from '../../text/labels';
import { cardLink, type Channel, CHANNELS, invitation } from './share-texts';

/** Where a card is to go: into the community again or out of it. Invitations go out the same ways. */
@Component({
  selector: 'page-share_popup',
  imports: [Icon, SafeHtmlPipe],
  templateUrl: './share-popup.page.html',
  styleUrl: './share-popup.page.css',
})
export class SharePopupPage {
  /** Address of the shared card's public page, to which its id is added. */
  readonly permalink = input('');
  readonly storyId = input('');
  /** Asks first whether the card stays inside the community. */
  readonly isinternal = input(false);
  /** An invitation by this member goes out instead of a card. */
  readonly invite = input(false);
  readonly user_details = input<MemberProfile | null>(null);

  /**
   * `share` closes without either of these values, so whoever opened the popup must expect an
   * empty result too.
   */
  readonly close = closing<'internal_share' | 'external'>();

  private readonly store = inject(GlobalStore);
  private readonly api = inject(CardApi);
  private readonly overlays = inject(Overlays);
  protected readonly labels = inject(LanguagesProvider).section('POPUPSHARE');
  protected readonly icons = { arrowRedoOutline, repeatOutline };
  protected readonly channels = CHANNELS;
  /**
   * The record type demands a row for each `ShareWay`, so a new way doesn't compile until it has
   * an icon and a label.
   */
  protected readonly rows: Record<ShareWay, { icon: string; label: LabelName<'POPUPSHARE'> }> = {
    email: { icon: mailOutline, label: 'gmail' },
    whatsapp: { icon: logoWhatsapp, label: 'whatsapp' },
    facebook: { icon: logoFacebook, label: 'facebook' },
    twitter: { icon: logoTwitter, label: 'twitter' },
    instagram: { icon: logoInstagram, label: 'instagram' },
  };

  protected async share(channel: Channel): Promise<void> {
    // An invitation needs both inputs: with `invite` set but no member details, a card goes out.
    // From here on `me` alone tells the two apart.
    const me = this.invite() ? this.user_details() : null;
    // Kept as a promise and not awaited yet, so the popup closes without waiting for the sharing
    // to end.
    const outcome = shareVia(channel.way, me ? this.invitation(me, channel) : this.card(channel));
    void this.close();
    // An outcome other than these two ends without a count or a message.
    switch (await outcome) {
      case 'shared':
        // Invitations are left out, because the count belongs to a card's id.
        if (!me) await this.shareIncrement(channel);
        break;
      case 'missing':
        await this.overlays.tell(this.labels()[whyMissing(channel.way)]);
    }
  }

  private card(channel: Channel): SharedText {
    // The link goes out both inside the text and in a field of its own. By e-mail its campaign is
    // "gmail", while the text says "Email".
    const link = cardLink(this.permalink(), this.storyId(), channel);
    const text = `Shared via ${channel.name} from ${this.store.name()}: ${link}`;
    return { text, link, subject: 'Subject', recipient: AppConfig.shareRecipient };
  }

  private invitation(me: MemberProfile, channel: Channel): SharedText {
    // In an edition without an iOS app the invitation reads "Apple: Coming Soon" where the address
    // would be.
    const community = {
      name: this.store.name(),
      shareMessage: this.store.shareMessage(),
      iosUrl: AppConfig.hasIosApp ? this.store.ios_url() : 'Coming Soon',
      androidUrl: this.store.android_url(),
    };
    const text = invitation(me, community, channel);
    // Only Instagram gets a picture, and only if the member has an attachment; otherwise the field
    // is undefined.
    const image = channel.way === 'instagram' ? me.master_invite_attachment?.url : undefined;
    // The link field carries the Android address; the Apple one travels only in the text.
    return { text, link: community.androidUrl, image, subject: `${community.name} Invitation` };
  }

  /**
   * Deals with its own failure, so awaiting it can't make `share` reject after the card has gone
   * out.
   */
  private async shareIncrement({ way }: Channel): Promise<void> {
    try {
      await this.api.countShare(this.storyId(), way);
    } catch {
      // Shared is shared; only the count misses one.
    }
  }
}

/**
 * Builds the label from the way, so "twitter" gives `twitter_not_installed`. Facebook on iOS has a
 * label of its own. The return type makes the compiler check that each name built here is a label
 * of the section.
 */
function whyMissing(way: ShareWay): LabelName<'POPUPSHARE'> {
  return way === 'facebook' && platformName() === 'ios' ? 'failed_share_via_facebook' : `${way}_not_installed`;
}
