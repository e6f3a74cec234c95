import { TabsPage } from './page-tabs/tabs.page';

/**
 * Every page and popover by its name, with what it is where the name doesn't tell. Each is loaded when it is first opened; the
 * tabs, to which most starts lead, come with the app. What a page declares with `input()` are its parameters, what its
 * `closing()` takes is what it hands back.
 */
export const PAGES = {
  // Shell
  // Its tabs have folders of their own: page-timeline is the home feed, then zones, tags and people
  // page-test, which nobody opens, waits for the session while the app starts
  TabsPage: async () => TabsPage,
  PopupLanguagePage: () => import('./page-popup-language/popup-language.page').then(m => m.PopupLanguagePage),
  NotificationListPage: () =>
    import('./page-notification-list/notification-list.page').then(m => m.NotificationListPage),
  NotificationSettingsPage: () =>
    import('./page-notification-settings/notification-settings.page').then(m => m.NotificationSettingsPage),
  AboutPage: () => import('./page-about/about.page').then(m => m.AboutPage),

  // Sign-in and membership card
  // 01 signs in, 02 asks for the role, 03 is the card, Prof its former form
  Onboarding01Page: () => import('./page-onboarding-01/onboarding-01.page').then(m => m.Onboarding01Page),
  Onboarding02Page: () => import('./page-onboarding-02/onboarding-02.page').then(m => m.Onboarding02Page),
  // In which role a new member joins
  IdentityCoicePopupPage: () =>
    import('./page-identity-coice-popup/identity-coice-popup.page').then(m => m.IdentityCoicePopupPage),
  Onboarding03Page: () => import('./page-onboarding-03/onboarding-03.page').then(m => m.Onboarding03Page),
  // Why a field is asked for
  PopupAgePage: () => import('./page-popup-age/popup-age.page').then(m => m.PopupAgePage),
  PopupLocationPage: () => import('./page-popup-location/popup-location.page').then(m => m.PopupLocationPage),
  PopupWelcomeNotePage: () =>
    import('./page-popup-welcome-note/popup-welcome-note.page').then(m => m.PopupWelcomeNotePage),
  ChoiceList: () => import('../components/membership/choice-list').then(m => m.ChoiceList),
  PictureCropper: () => import('../components/media/picture-cropper').then(m => m.PictureCropper),
  DatePicker: () => import('../components/membership/date-picker').then(m => m.DatePicker),

  // Cards and their conversations
  CommentPage: () => import('./page-comment/comment.page').then(m => m.CommentPage),
  RepliesPage: () => import('./page-replies/replies.page').then(m => m.RepliesPage),
  // Related cards
  ViewbyHashTopicsPage: () =>
    import('./page-viewby-hash-topics/viewby-hash-topics.page').then(m => m.ViewbyHashTopicsPage),
  PhotoViewerPage: () => import('./page-photo-viewer/photo-viewer.page').then(m => m.PhotoViewerPage),
  // What can be attached to a text
  PopupMultipleOptionsPage: () =>
    import('./page-popup-multiple-options/popup-multiple-options.page').then(m => m.PopupMultipleOptionsPage),
  PopupAudioPage: () => import('./page-popup-audio/popup-audio.page').then(m => m.PopupAudioPage),
  PopupCameraPage: () => import('./page-popup-camera/popup-camera.page').then(m => m.PopupCameraPage),
  PopupProgressbarPage: () =>
    import('./page-popup-progressbar/popup-progressbar.page').then(m => m.PopupProgressbarPage),
  // A card's menu
  PopupDeletePage: () => import('./page-popup-delete/popup-delete.page').then(m => m.PopupDeletePage),
  PopupEditCardPage: () => import('./page-popup-edit-card/popup-edit-card.page').then(m => m.PopupEditCardPage),
  PopupPinCardPage: () => import('./page-popup-pin-card/popup-pin-card.page').then(m => m.PopupPinCardPage),
  // Whether a text under a question is a further answer
  PopupPostRecOptionPage: () =>
    import('./page-popup-post-rec-option/popup-post-rec-option.page').then(m => m.PopupPostRecOptionPage),
  SharePopupPage: () => import('./page-share-popup/share-popup.page').then(m => m.SharePopupPage),

  // Writing cards
  // Where a card is published
  PopupListZonesPage: () => import('./page-popup-list-zones/popup-list-zones.page').then(m => m.PopupListZonesPage),
  PopupCategorizeHashtagsPage: () =>
    import('./page-popup-categorize-hashtags/popup-categorize-hashtags.page').then(m => m.PopupCategorizeHashtagsPage),
  // Whether a closed flash card may come back
  PopupFlashcardPage: () => import('./page-popup-flashcard/popup-flashcard.page').then(m => m.PopupFlashcardPage),
  // All topics of a quiz card
  PopupQcardsPage: () => import('./page-popup-qcards/popup-qcards.page').then(m => m.PopupQcardsPage),
  // All #tags suggested for a card
  PopupInterestPage: () => import('./page-popup-interest/popup-interest.page').then(m => m.PopupInterestPage),

  // Zones
  // A zone's own page
  ZoneTimelinePage: () => import('./page-zone-timeline/zone-timeline.page').then(m => m.ZoneTimelinePage),
  // Whom to call
  PopupZoneMembersPage: () =>
    import('./page-popup-zone-members/popup-zone-members.page').then(m => m.PopupZoneMembersPage),
  PublicZonesPage: () => import('./page-public-zones/public-zones.page').then(m => m.PublicZonesPage),
  // A public zone, before joining
  PopupZoneConfirmationPage: () =>
    import('./page-popup-zone-confirmation/popup-zone-confirmation.page').then(m => m.PopupZoneConfirmationPage),
  CreateZonePage: () => import('./page-create-zone/create-zone.page').then(m => m.CreateZonePage),
  EditZonePage: () => import('./page-edit-zone/edit-zone.page').then(m => m.EditZonePage),
  // A zone's menu
  PopupOptionsPage: () => import('./page-popup-options/popup-options.page').then(m => m.PopupOptionsPage),
  // A zone's members
  AddMembersPage: () => import('./page-add-members/add-members.page').then(m => m.AddMembersPage),
  // A member's roles in a zone
  PopupTextPage: () => import('./page-popup-text/popup-text.page').then(m => m.PopupTextPage),
  // Who follows a leader
  ViewfollowersListPage: () =>
    import('./page-viewfollowers-list/viewfollowers-list.page').then(m => m.ViewfollowersListPage),

  // Chats
  ChatListPage: () => import('./page-chat-list/chat-list.page').then(m => m.ChatListPage),
  // The chat with one member
  MessagesPage: () => import('./page-messages/messages.page').then(m => m.MessagesPage),
  // The chat of a zone
  ChatStreamAllPage: () => import('./page-chat-stream-all/chat-stream-all.page').then(m => m.ChatStreamAllPage),
  PlayVideoPage: () => import('./page-play-video/play-video.page').then(m => m.PlayVideoPage),

  // Members
  // The own profile, and that of a member found elsewhere
  YourProfilePage: () => import('./page-your-profile/your-profile.page').then(m => m.YourProfilePage),
  // The member behind a card or comment
  ProfileUserPage: () => import('./page-profile-user/profile-user.page').then(m => m.ProfileUserPage),
  // The mask's name and picture
  PopupAvatarPage: () => import('./page-popup-avatar/popup-avatar.page').then(m => m.PopupAvatarPage),

  // Invitations
  InvitePopupPage: () => import('./page-invite-popup/invite-popup.page').then(m => m.InvitePopupPage),
  EmailInvitationsPage: () =>
    import('./page-email-invitations/email-invitations.page').then(m => m.EmailInvitationsPage),
  InviteMembersPage: () => import('./page-invite-members/invite-members.page').then(m => m.InviteMembersPage),
  // For help with inviting many
  LargeGroupContactPage: () =>
    import('./page-large-group-contact/large-group-contact.page').then(m => m.LargeGroupContactPage),
  // For more room in a zone
  PopupSendApprovalPage: () =>
    import('./page-popup-send-approval/popup-send-approval.page').then(m => m.PopupSendApprovalPage),

  // #Tags
  // A #tag's menu
  PopupTopicOptionsPage: () =>
    import('./page-popup-topic-options/popup-topic-options.page').then(m => m.PopupTopicOptionsPage),
  // Who writes most about a #tag
  ViewByTopicPage: () => import('./page-view-by-topic/view-by-topic.page').then(m => m.ViewByTopicPage),
  // The #tags that a member follows
  FollowHashTagsPage: () => import('./page-follow-hash-tags/follow-hash-tags.page').then(m => m.FollowHashTagsPage),
  // Why to follow more of them
  PopupGrowNetworkPage: () =>
    import('./page-popup-grow-network/popup-grow-network.page').then(m => m.PopupGrowNetworkPage),
  // WORK or LIFE
  PopupTagWhichInterestAreaPage: () =>
    import('./page-popup-tag-which-interest-area/popup-tag-which-interest-area.page').then(
      m => m.PopupTagWhichInterestAreaPage,
    ),

  // Whole, but nothing in the app leads there yet
  FeedbackPage: () => import('./page-feedback/feedback.page').then(m => m.FeedbackPage),
  PopupComingsoonPage: () => import('./page-popup-comingsoon/popup-comingsoon.page').then(m => m.PopupComingsoonPage),
  OnboardingProfPage: () => import('./page-onboarding-prof/onboarding-prof.page').then(m => m.OnboardingProfPage),
  PopupVideoCallPage: () => import('./page-popup-video-call/popup-video-call.page').then(m => m.PopupVideoCallPage),
  // Joining by a code
  JoinzonePopupPage: () => import('./page-joinzone-popup/joinzone-popup.page').then(m => m.JoinzonePopupPage),
  // A message that another one quotes
  PopupParentMsgPage: () => import('./page-popup-parent-msg/popup-parent-msg.page').then(m => m.PopupParentMsgPage),
  EditInterestsPage: () => import('./page-edit-interests/edit-interests.page').then(m => m.EditInterestsPage),
  PopupSendAllusersPage: () =>
    import('./page-popup-send-allusers/popup-send-allusers.page').then(m => m.PopupSendAllusersPage),
  // The own invitation into the community
  BroadcastInvitePersonalPage: () =>
    import('./page-broadcast-invite-personal/broadcast-invite-personal.page').then(m => m.BroadcastInvitePersonalPage),
  // The invitation into a zone
  BroadcastInviteZonesPage: () =>
    import('./page-broadcast-invite-zones/broadcast-invite-zones.page').then(m => m.BroadcastInviteZonesPage),
  // The #tags of a card
  TagsUsedPage: () => import('./page-tags-used/tags-used.page').then(m => m.TagsUsedPage),
};
