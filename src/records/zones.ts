import type { Id, ImageRef, UtcTime } from './common.ts';
import type { Attachment } from './media.ts';
import type { MemberSummary } from './members.ts';

export type ZoneType = 'PUBLIC' | 'PRIVATE';

/** MEMBER is named only for those who have no other role. */
export type Role = 'FOUNDER' | 'LEADER' | 'MEMBER';

export interface Zone {
  id: Id;
  name: string;
  description: string;
  zone_type: ZoneType;
  /** An umbrella: it leads to the public zones instead of having a page. */
  zone_meta_type?: 'COLLECTIVE_PARENT';
  /** For the tile, the cover and the page header. */
  thumbnail_image: ImageRef;
  image: ImageRef;
  landscape_image: ImageRef;
  members_count: number;
  /** Binds private zones only. */
  member_limit: number;
  /** `2024-05-01 09:30:00` in the phone's own time, unlike every other time. */
  expires_at: string | null;
  /** Shown to founders as it stands. */
  approval_status: string | null;
  /** Its cards may be shared outside the zone. */
  content_sharable: boolean;
  /** Some card is pinned. */
  pinstatus: boolean;
  /** The founders. */
  admins: ZoneRoleEntry[];
  leaders_v2: ZoneRoleEntry[];
  /** For members only, like the channel. */
  last_message: ZoneLastMessage | null;
  zone_websocket_channel?: string;
  master_invite_attachment: ImageRef;
  video_room?: string;
}

/** Whether the member who has read a zone belongs to it: anybody may read a public one, but only its members hear of it. */
export const isInside = ({ zone_websocket_channel }: Zone): boolean => !!zone_websocket_channel;

interface ZoneLastMessage {
  message: string;
  sent_at: UtcTime;
  from: MemberSummary;
  attachments: Attachment[];
}

export interface ZoneRoleEntry {
  role: Role[];
  user: { id: Id };
}

export interface ZoneMember {
  user: MemberSummary;
  role: Role[];
}

/** A leader whom members can follow; followers count within the zone. */
export interface ZoneMentor {
  mentor: ZoneMember & { followers_count: number };
  is_following: boolean;
}

/** Where the viewer stands in a zone; a stranger has no role. */
export interface ZoneStatus {
  user: { email: string };
  role: Role[];
  mute: boolean;
}

export interface ZoneOverviewItem {
  zone: Zone;
  is_member: boolean;
  /** Cards and messages that are new to the viewer. */
  count: number;
}

export interface ZonesOverview {
  PUBLIC: { list: ZoneOverviewItem[]; total: number };
  PRIVATE: { list: ZoneOverviewItem[]; total: number };
}

/** A zone that a card can be published in. */
export interface ZoneChoice {
  id: Id;
  name: string;
  zone_type: ZoneType;
  hashtags: string[];
}
