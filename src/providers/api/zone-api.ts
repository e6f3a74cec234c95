import { inject, Injectable } from '@angular/core';
import type { Id } from '../../records/common';
import type { ZoneHashtag } from '../../records/hashtags';
import type { MemberSummary } from '../../records/members';
import type {
  Role,
  Zone,
  ZoneChoice,
  ZoneMember,
  ZoneMentor,
  ZoneOverviewItem,
  ZonesOverview,
  ZoneStatus,
  ZoneType,
} from '../../records/zones';
import { toBase64 } from '../../text/encode';
import { Api, path } from './api';
import { insistOnce, isRefused } from './insist';
import { HashtagApi } from './hashtag-api';

/** A zone as its form knows it; texts and tags are plain here. */
export interface ZoneDraft {
  cover_image: string | null;
  name: string;
  description: string;
  content_sharable: boolean;
  work_hashtags: readonly string[];
  life_hashtags: readonly string[];
}

/** What the form of an existing zone sends back unchanged. */
interface ZoneUpdate extends ZoneDraft {
  /** The date alone. */
  expires_at: string | null;
  zone_type: ZoneType;
}

/** Whole lists of members to invite, as a search found them. */
export interface InvitedLists {
  all?: true;
  name?: true;
  company?: true;
  designation?: true;
  location?: true;
  /** What the last four were found by. */
  search_string?: string;
}

interface ApprovalRequest {
  zone_id: Id;
  until: string;
  business_justification: string;
  /** E-mail addresses. */
  users: readonly string[];
}

type Message = { message: string };

/** Everything that is asked of the server about zones. */
@Injectable({ providedIn: 'root' })
export class ZoneApi {
  private readonly api = inject(Api);
  private readonly tags = inject(HashtagApi);

  // Finding and joining

  /** The member's own zones and the first public ones. */
  overview(name = ''): Promise<ZonesOverview> {
    return this.api.post('/zone/all/overview', { s: name, sort_by: 'position' });
  }

  publicZones(): Promise<ZoneOverviewItem[]> {
    return this.api.post('/zone/all/public', { s: '', sort_by: 'position' });
  }

  async join(id: Id): Promise<string> {
    return (await this.api.post<Message>(path`/zone/${id}/join`)).message;
  }

  joinByCode(code: string): Promise<Message & { zone: { id: Id } }> {
    return this.api.post('/zone/join', { invite_code: code });
  }

  /** What the server says about it; "" when its answer got lost, but the member is out of the zone. */
  async leave(id: Id): Promise<string> {
    const answer = await insistOnce(
      () => this.api.post<Message>(path`/zone/${id}/leave`, {}, { onlyOnce: true }),
      () => this.isOutside(id),
    );
    return answer?.message ?? '';
  }

  private async isOutside(id: Id): Promise<boolean> {
    const status = this.status(id);
    // Strangers aren't told of private zones.
    return (await isRefused(status)) || !(await status).role.length;
  }

  // One zone

  zone(id: Id): Promise<Zone> {
    return this.api.get(path`/zone/${id}`);
  }

  /** Where the member stands in the zone. */
  async status(id: Id): Promise<ZoneStatus> {
    return (await this.api.get<{ message: ZoneStatus }>(path`/zone/${id}/status`)).message;
  }

  /** Where the member may publish; on a zone's own page that zone comes first. */
  grouped(name = '', zone?: Id): Promise<ZoneChoice[]> {
    return this.api.post('/user/zones/grouped', { s: name, ...(zone ? { zone_id: zone } : {}) });
  }

  /** The zone's leaders. */
  async mentors(id: Id): Promise<ZoneMentor[]> {
    return (await this.api.get<{ mentors: ZoneMentor[] }>(path`/zone/${id}/mentors`)).mentors;
  }

  /** One request_id makes one zone, however often it is sent. */
  create(draft: ZoneDraft, request_id?: string): Promise<Message & { zone: { id: Id } }> {
    const { cover_image, name, description, content_sharable } = draft;
    return this.api.post('/zone/create', {
      cover_image,
      description: toBase64(description),
      invite_members: { emails: [], users: [] },
      name: toBase64(name),
      content_sharable,
      ...this.tagsOf(draft),
      request_id,
    });
  }

  async update(id: Id, draft: ZoneUpdate): Promise<void> {
    const { cover_image, name, description, expires_at, content_sharable, zone_type } = draft;
    const body = {
      cover_image,
      description: toBase64(description),
      name: toBase64(name),
      expires_at,
      content_sharable,
      zone_type,
      ...this.tagsOf(draft),
    };
    await this.api.post(path`/zone/${id}/update`, body);
  }

  /** Whether the zone's messages come as push messages. */
  async setMuted(id: Id, muted: boolean): Promise<void> {
    const request = muted ? path`/zone/${id}/mute` : path`/zone/${id}/unmute`;
    await this.api.get(request, { headers: 'alt' });
  }

  hashtags(id: Id): Promise<ZoneHashtag[]> {
    return this.api.get(path`/zone/${id}/hashtags`);
  }

  /** The member has seen the tags that came since the last time. */
  async clearNewTags(id: Id): Promise<void> {
    await this.api.post(path`/zone/${id}/hashtags/new/clear`);
  }

  // Its people

  /** Twenty a page. */
  members(id: Id, name: string, page: number): Promise<ZoneMember[]> {
    return this.api.post(path`/zone/${id}/members`, { search_string: name, page }, { headers: 'alt' });
  }

  allMembers(id: Id): Promise<ZoneMember[]> {
    return this.api.post(path`/zone/${id}/all/members`, {}, { headers: 'alt' });
  }

  /** `roles` replaces all that the member had. */
  async setRoles(id: Id, member: Id, roles: readonly Role[]): Promise<void> {
    const body = { member, role: roles };
    await this.api.post(path`/zone/${id}/update/member/role`, body, { headers: 'alt' });
  }

  async removeMembers(id: Id, members: readonly Id[]): Promise<void> {
    await this.api.post(path`/zone/${id}/remove/members`, { members }, { headers: 'alt' });
  }

  async followLeader(id: Id, leader: Id, follows: boolean): Promise<string> {
    const request = follows ? path`/zone/${id}/${leader}/follow` : path`/zone/${id}/${leader}/unfollow`;
    return (await this.api.post<Message>(request)).message;
  }

  followers(id: Id, leader: Id): Promise<MemberSummary[]> {
    return this.api.get(path`/zone/${id}/${leader}/followers`);
  }

  // Inviting; each returns what the server says about it. What has a request_id arrives once, however often it is sent.

  async invite(
    id: Id,
    invited: { users?: readonly Id[]; emails?: readonly string[] },
    request_id?: string,
  ): Promise<string> {
    const invite_members = { users: [], emails: [], ...invited };
    return (await this.api.post<Message>(path`/zone/${id}/invite`, { invite_members, request_id })).message;
  }

  async inviteLists(id: Id, lists: InvitedLists, request_id?: string): Promise<string> {
    return (await this.api.post<Message>(path`/zone/${id}/selectall/members`, { ...lists, request_id })).message;
  }

  /** Asks those who run the community for room for more members. */
  async requestApproval(request: ApprovalRequest, request_id?: string): Promise<string> {
    const body = { ...request, emails: [], action: 'NEW', request_id };
    return (await this.api.post<Message>('/zone/approval/request', body)).message;
  }

  async contactForGroup(
    { id, name }: Zone,
    me: { name: string; email: string },
    feedback: string,
    request_id?: string,
  ): Promise<string> {
    const body = { 'Zone name': name, 'Contact name': me.name, 'Contact email': me.email, feedback, request_id };
    return (await this.api.post<Message>(path`/zone/${id}/large_group/contact`, body)).message;
  }

  private tagsOf({ life_hashtags, work_hashtags }: ZoneDraft) {
    return {
      life_hashtags: life_hashtags.map(tag => this.tags.ref(tag)),
      work_hashtags: work_hashtags.map(tag => this.tags.ref(tag)),
    };
  }
}
