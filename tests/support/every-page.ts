/*
 * Builds a table of the app's pages with what each one needs to be opened by itself: pushed, as a
 * popover or as a modal. First `records` asks the server, through the `ask` it is given, for one
 * zone, one chat, the cards and what belongs to them; then `everyPage` spreads these over the
 * parameters. Nothing is opened here. The community behind `ask` has to hold a fitting zone, a
 * personal chat and a commented card, since the lookups have no fallback.
 */
import type { FeedItem } from '../../src/records/card.ts';
import type { ChatListItem, ChatMessage } from '../../src/records/chats.ts';
import type { HashtagEntry, ZoneHashtag } from '../../src/records/hashtags.ts';
import type { MemberProfile } from '../../src/records/members.ts';
import type { Zone, ZoneChoice, ZoneMember, ZoneMentor, ZonesOverview, ZoneStatus } from '../../src/records/zones.ts';
import type { Way } from './open-page.ts';
import type { Ask } from './phone.ts';

/**
 * These three only describe a way to open a page. Where a page is to be shown without parameters,
 * `params` stays undefined.
 */
const push = (params?: object): Way => ({ kind: 'push', params });
const popover = (params?: object, cssClass?: string): Way => ({ kind: 'popover', params, cssClass });
const modal = (params: object): Way => ({ kind: 'modal', params });

/** What the pages are about: a member's own zone, chats and cards, as the server tells them. */
async function records(ask: Ask) {
  const overview = await ask<ZonesOverview>('/zone/all/overview', { s: '', sort_by: 'position' });
  // Just the beginning of the name is compared, so more may follow 'Design Circle'. The id goes
  // into six of the addresses below. Without such a zone in the private list, reading `.zone`
  // throws, as the `!` checks nothing at run time.
  const { id } = overview.PRIVATE.list.find(({ zone }) => zone.name.startsWith('Design Circle'))!.zone;
  const chats = await ask<ChatListItem[]>('/chat/new/list');
  const { stories } = await ask<{ stories: FeedItem[] }>('/me/feed?page=1&version_number=');
  // The first two messages of the page. Further down the second is set as `in_reply_to` of the
  // first, so `PopupParentMsgPage` gets a message with a parent whether or not it was an answer.
  const [message, earlier] = await ask<ChatMessage[]>(`/zone/${id}/messages`, { page: 1, page_size: 20 });
  const { mentors } = await ask<{ mentors: ZoneMentor[] }>(`/zone/${id}/mentors`);
  // The values of an object literal are worked out in order, so each `await` in it ends before the
  // next request leaves. If one of them fails, `records` fails as a whole and there is no table.
  return {
    me: await ask<MemberProfile>('/me/profile'),
    chat: chats.find(({ type }) => type === 'Personal')!.chat,
    cards: stories.map(({ feed }) => feed),
    message: { ...message, in_reply_to: earlier },
    leader: mentors[0].mentor.user,
    zone: await ask<Zone>(`/zone/${id}`),
    status: (await ask<{ message: ZoneStatus }>(`/zone/${id}/status`)).message,
    members: await ask<ZoneMember[]>(`/zone/${id}/members`, { search_string: '', page: 1 }),
    zoneTags: await ask<ZoneHashtag[]>(`/zone/${id}/hashtags`),
    choices: await ask<ZoneChoice[]>('/user/zones/grouped', { s: '' }),
    tags: (await ask<{ work_tags: HashtagEntry[] }>('/user/hashtags/grow/profile', {})).work_tags,
  };
}

/** Every page and popover by its name in `pages.ts`, several times where its parameters make it another screen. */
export async function everyPage(ask: Ask): Promise<Record<string, Way | Way[]>> {
  // Some of these are used by index below: `choices[1]` needs two choices, `members[0]` and
  // `tags[0]` one each. With fewer, the page would get undefined as its parameter, without an
  // error here.
  const { me, chat, cards, message, leader, zone, status, members, zoneTags, choices, tags } = await records(ask);
  // The first card of the feed serves where any card will do. The pages about comments get
  // `commented` instead, and its `comments[0]` has to exist.
  const [card] = cards;
  // With a link, and an answer to its first comment.
  const commented = cards.find(({ latest_comments }) => latest_comments.some(({ link_preview }) => link_preview))!;
  // Whoever in the personal chat isn't the member. `ProfileUserPage` and the second
  // `YourProfilePage` get this id, so they show somebody else's profile and not the member's own.
  const other = chat.users.find(({ id }) => id !== me.id)!;
  // A zone without a picture makes this line throw. The photo viewer, the zone's chat and the
  // cropper all share this one address.
  const picture = zone.image!.url;
  // At most twelve names. The popovers below take the first one or three of them, and with fewer
  // tags the lists just get shorter.
  const names = tags.slice(0, 12).map(({ hashtag }) => hashtag.name);
  // Put together by hand and not asked from the server: only the title and the topics come from
  // real records, and no topic is chosen yet.
  const quiz = { id: '1', title: card.title, qcard_type: 'MRQ', topics: names, chosen: [], isAddTopic: false };
  return {
    TabsPage: [0, 1, 2, 3].map(selectedTab => push({ selectedTab })),
    PopupLanguagePage: popover(),
    NotificationListPage: push(),
    NotificationSettingsPage: push(),
    FeedbackPage: push(),
    AboutPage: push(),
    PopupComingsoonPage: popover(),

    CommentPage: push({ id: commented.id }),
    RepliesPage: push({ id: commented.comments[0].id, story_id: commented.id }),
    ViewbyHashTopicsPage: push({ storyId: card.id }),
    PhotoViewerPage: modal({ photos: [{ attachment_type: 'image', url: picture }] }),
    PopupMultipleOptionsPage: popover(),
    PopupAudioPage: popover(),
    PopupCameraPage: popover(),
    PopupProgressbarPage: popover({ uploadProgress: { signal: 40 }, upload: { pending: true } }),
    PopupDeletePage: [popover({ userId: me.id }), popover({ userId: card.user.id, story: { ...card, zone } })],
    PopupEditCardPage: popover({ storyId: card.id }, 'custom-editcard'),
    PopupPinCardPage: popover(),
    PopupPostRecOptionPage: popover({ option: card.title }),
    SharePopupPage: [
      popover({ permalink: card.permalink, storyId: card.id, isinternal: true }),
      popover({ invite: true, user_details: me }),
    ],

    PopupListZonesPage: popover({ list: choices, selectedZoneData: choices[1] }),
    PopupCategorizeHashtagsPage: popover({ tags_list: tags.slice(0, 8) }),
    PopupFlashcardPage: popover(),
    PopupQcardsPage: popover({ card: { signal: quiz } }),
    PopupInterestPage: popover({ selectedHashTags: names.slice(0, 1), hashTags: names.slice(0, 1) }),

    ZoneTimelinePage: push({ id: zone.id }),
    PopupZoneMembersPage: popover({ zone: zone.id }, 'custom-popover'),
    PopupVideoCallPage: popover({ zone }),
    PublicZonesPage: push(),
    PopupZoneConfirmationPage: popover({ zone }),
    JoinzonePopupPage: popover(),
    CreateZonePage: push(),
    EditZonePage: push({ zone, tags: zoneTags }),
    PopupOptionsPage: popover({ zone: zone.id, status: { signal: status } }),
    AddMembersPage: push({ zone }),
    PopupTextPage: popover({ member: members[0] }),
    ViewfollowersListPage: push({ zone_id: zone.id, leader_id: leader.id }),

    ChatListPage: push(),
    MessagesPage: push({
      chatId: chat.id,
      userId: other.id,
      name: chat.name,
      profileImage: other.profile_image?.url,
      webChatId: chat.chat_websocket_channel,
    }),
    ChatStreamAllPage: push({
      zoneId: zone.id,
      zonename: zone.name,
      zoneImage: picture,
      zone_websocket_channel: zone.zone_websocket_channel,
    }),
    PlayVideoPage: push({ url: '/none.m3u8' }),
    PopupParentMsgPage: popover({ chat: message }),

    YourProfilePage: [push(), push({ id: other.id })],
    ProfileUserPage: push({ id: other.id }),
    EditInterestsPage: push(),
    PopupAvatarPage: popover({ image: me.avatar_image?.url, avatarName: me.avatar_name }, 'custom-popoverAvatar'),

    InvitePopupPage: [popover(), popover({ zone })],
    EmailInvitationsPage: [push(), push({ zone })],
    InviteMembersPage: push({ zone }),
    LargeGroupContactPage: push({ zone }),
    PopupSendApprovalPage: popover({ zone }),
    PopupSendAllusersPage: popover({ topics: names.slice(0, 3) }),
    BroadcastInvitePersonalPage: push(),
    BroadcastInviteZonesPage: push({ zone }),

    PopupTopicOptionsPage: popover({ topic: tags[0] }),
    ViewByTopicPage: push({ topic: names[0] }),
    FollowHashTagsPage: push({ isExpand: true, editTag: true, workTags: me.work_tags, lifeTags: me.life_tags }),
    PopupGrowNetworkPage: popover({ isCheckbox: true }),
    TagsUsedPage: push({ id: card.id }),
    PopupTagWhichInterestAreaPage: popover({ tag: tags[0] }),

    Onboarding01Page: push(),
    IdentityCoicePopupPage: popover({}, 'custom-popover-identity'),
    Onboarding03Page: push(),
    OnboardingProfPage: push({ role: 'alumni' }),
    PopupAgePage: popover({ message: 'Your date of birth stays private.' }),
    PopupLocationPage: popover({}, 'custom-popover'),
    PopupWelcomeNotePage: popover({}, 'custom-popover-welcome-note'),
    ChoiceList: popover({
      title: 'Gender',
      choices: members.map(({ user }) => ({ value: user.id, label: user.name })),
    }),
    PictureCropper: modal({ address: picture, proportion: 1.5, ratio: 1 }),
    DatePicker: modal({ title: me.name, value: '1991-04-12' }),
    // Last: closed without a choice it leads on, away from the tabs.
    Onboarding02Page: push(),
  };
}
