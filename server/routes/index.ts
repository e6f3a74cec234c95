import type { Route } from '../http/route.ts';
import { cardListRoutes } from './card-lists.ts';
import { cardMenuRoutes } from './card-menu.ts';
import { chatRoutes } from './chats.ts';
import { composerRoutes } from './composer.ts';
import { feedRoutes } from './feed.ts';
import { flashCardRoutes } from './flash-cards.ts';
import { hashtagDirectoryRoutes } from './hashtag-directory.ts';
import { hashtagRoutes } from './hashtags.ts';
import { meRoutes } from './me.ts';
import { meetingRoutes } from './meetings.ts';
import { memberRoutes } from './members.ts';
import { membershipRoutes } from './membership.ts';
import { notificationRoutes } from './notifications.ts';
import { placeRoutes } from './places.ts';
import { pollRoutes } from './polls.ts';
import { profileRoutes } from './profile.ts';
import { publishRoutes } from './publish.ts';
import { quizCardRoutes } from './quiz-cards.ts';
import { ratingRoutes } from './ratings.ts';
import { reactionRoutes } from './reactions.ts';
import { responseRoutes } from './responses.ts';
import { settingsRoutes } from './settings.ts';
import { signInRoutes } from './sign-in.ts';
import { threadRoutes } from './threads.ts';
import { uploadRoutes } from './uploads.ts';
import { zoneFormRoutes } from './zone-form.ts';
import { zoneInvitationRoutes } from './zone-invitations.ts';
import { zoneMemberRoutes } from './zone-members.ts';
import { zoneRoutes } from './zones.ts';
import { signedUploadRoutes } from '../uploads/signed-uploads.ts';

/** Every endpoint of the server, a list per resource. */
export const routes: Route[] = [
  ...settingsRoutes,
  ...signInRoutes,
  ...membershipRoutes,
  ...meRoutes,
  ...profileRoutes,
  ...memberRoutes,
  ...feedRoutes,
  ...cardListRoutes,
  ...cardMenuRoutes,
  ...flashCardRoutes,
  ...quizCardRoutes,
  ...hashtagRoutes,
  ...hashtagDirectoryRoutes,
  ...placeRoutes,
  ...publishRoutes,
  ...pollRoutes,
  ...ratingRoutes,
  ...reactionRoutes,
  ...responseRoutes,
  ...threadRoutes,
  ...composerRoutes,
  ...uploadRoutes,
  ...signedUploadRoutes,
  ...zoneRoutes,
  ...zoneFormRoutes,
  ...zoneMemberRoutes,
  ...zoneInvitationRoutes,
  ...meetingRoutes,
  ...chatRoutes,
  ...notificationRoutes,
];
