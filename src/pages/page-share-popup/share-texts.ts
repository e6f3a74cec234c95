/*
 * Lists the channels and builds the texts that go out through them. The caller passes one entry of
 * `CHANNELS` along: `cardLink` takes the campaign from it, and `invitation` takes the way, which
 * decides the layout.
 */
import type { ShareWay } from '../../device/share';
import type { ShareChannel } from '../../providers/api/card-api';
import type { MemberProfile } from '../../records/members';

export interface Channel {
  /**
   * A way has to be known both to the device's sharing and to the counting of shares, hence the
   * intersection.
   */
  way: ShareWay & ShareChannel;
  /** In the texts, whatever the member's language. */
  name: string;
  /** The e-mail row is counted as "email", while its links say "gmail". */
  campaign: string;
}

export const CHANNELS: readonly Channel[] = [
  { way: 'email', name: 'Email', campaign: 'gmail' },
  { way: 'whatsapp', name: 'WhatsApp', campaign: 'whatsapp' },
  { way: 'facebook', name: 'Facebook', campaign: 'facebook' },
  { way: 'twitter', name: 'Twitter', campaign: 'twitter' },
  { way: 'instagram', name: 'Instagram', campaign: 'instagram' },
];

export interface Community {
  name: string;
  shareMessage: string;
  iosUrl: string;
  androidUrl: string;
}

/**
 * Adds the id and campaign to the query and keeps a fragment at the end. `/card#top` with id 17 by
 * e-mail becomes `/card?id=17&campaign=gmail#top`; put after the `#`, the parameters would belong
 * to the fragment.
 */
export function cardLink(permalink: string, storyId: string, { campaign }: Channel): string {
  const [page] = permalink.split('#', 1);
  // Starts with the `#` itself, or is empty if there is none.
  const place = permalink.slice(page.length);
  const start = page.includes('?') ? '&' : '?';
  return `${page}${start}id=${encodeURIComponent(storyId)}&campaign=${campaign}${place}`;
}

export function invitation(me: MemberProfile, community: Community, { way }: Channel): string {
  const { name, shareMessage, iosUrl, androidUrl } = community;
  const message = `You have been invited by ${me.name} into ${name} - ${shareMessage}`;
  const stores = `\nApple: ${iosUrl}\nAndroid:${androidUrl}`;
  // E-mail puts the code after the message and Instagram leaves it out; the remaining ways begin
  // with it.
  if (way === 'email') return `${message} \n\nInvitation: ${me.master_invite_code}${stores}`;
  if (way === 'instagram') return `${message} ${stores}`;
  return `Your invite code: ${me.master_invite_code}\n\n${message}\n${stores}`;
}
