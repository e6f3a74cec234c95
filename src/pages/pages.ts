/**
 * Every page and popover by its name, loaded when it is first opened. What a page declares with `input()` are its parameters,
 * the type of its field `result` is what it hands back.
 */
export const PAGES = {
  // Shell
  TestPage: () => import('./page-test/test.page').then(m => m.TestPage),
  TabsPage: () => import('./page-tabs/tabs.page').then(m => m.TabsPage),

  // Sign-in and membership card
  Onboarding01Page: () => import('./page-onboarding-01/onboarding-01.page').then(m => m.Onboarding01Page),
  Onboarding03Page: () => import('./page-onboarding-03/onboarding-03.page').then(m => m.Onboarding03Page),

  // Cards and their conversations

  // Still to come
  ZoneTimelinePage: () => import('./coming/coming.pages').then(m => m.ZoneTimelinePage),
  ChatListPage: () => import('./coming/coming.pages').then(m => m.ChatListPage),
  MessagesPage: () => import('./coming/coming.pages').then(m => m.MessagesPage),
  ChatStreamAllPage: () => import('./coming/coming.pages').then(m => m.ChatStreamAllPage),
  YourProfilePage: () => import('./coming/coming.pages').then(m => m.YourProfilePage),
  ProfileUserPage: () => import('./coming/coming.pages').then(m => m.ProfileUserPage),
  ViewbyHashTopicsPage: () => import('./coming/coming.pages').then(m => m.ViewbyHashTopicsPage),
  FollowHashTagsPage: () => import('./coming/coming.pages').then(m => m.FollowHashTagsPage),
  EmailInvitationsPage: () => import('./coming/coming.pages').then(m => m.EmailInvitationsPage),
};
