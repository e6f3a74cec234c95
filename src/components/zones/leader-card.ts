/*
 * Shows one entry of the zone's leaders and lets the member follow or unfollow that person. The
 * entry comes in as an input, but changes go to OpenZone, whose list then hands a new entry back
 * down. The view is therefore computed from the input alone and no copy of the follow state is
 * kept here.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { personName } from '../../providers/persons';
import { ProfileService } from '../../providers/profile';
import type { ZoneMentor } from '../../records/zones';
import { sameMember } from '../../text/ids';
import { PersonPicture } from '../layout/person-picture';
import { OpenZone } from './open-zone';

/** One of a zone's leaders. Members follow them here; leaders see who is followed by how many. */
@Component({
  selector: 'leader-card',
  imports: [PersonPicture],
  templateUrl: './leader-card.html',
  styleUrl: './leader-card.css',
})
export class LeaderCard {
  readonly leader = input.required<ZoneMentor>();

  private readonly api = inject(ZoneApi);
  private readonly me = inject(ProfileService).me;
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly zone = inject(OpenZone);
  protected readonly nameOf = personName();
  protected readonly labels = inject(LanguagesProvider).section('ZONETIMELINE');

  protected readonly user = computed(() => this.leader().mentor.user);
  protected readonly isMe = computed(() => sameMember(this.user().id, this.me()?.id));
  protected readonly isLeader = this.zone.isLeader;
  /** Named for those alone who are something else than leaders. */
  protected readonly roles = computed(() => {
    const { role } = this.leader().mentor;
    // Joined without a separator of its own, so two roles read FOUNDER,MEMBER. A LEADER among them
    // empties the text.
    return role.includes('LEADER') ? '' : role.join();
  });
  protected readonly followers = computed(() => {
    const { followers_count: count } = this.leader().mentor;
    const { follower, followers } = this.labels();
    // Only a count of 1 takes the singular; 0 reads as plural. Labels are trimmed, so exactly one
    // space stands between number and word. OpenZone.follow changes is_following alone, so the
    // number stays until the leaders are read again.
    return `${count} ${(count === 1 ? follower : followers)?.trim()}`;
  });

  protected viewMemberProfile(): void {
    void this.navigation.push('YourProfilePage', { id: this.user().id });
  }

  protected viewLeaderList(): void {
    void this.navigation.push('ViewfollowersListPage', { zone_id: this.zone.id(), leader_id: this.user().id });
  }

  /** It looks so at once, and as before when the server refuses. */
  protected readonly follow = once(async () => {
    const { id } = this.user();
    // Taken before the list changes: afterwards the input may already hold the new state, and both
    // the request and the way back need the intended one.
    const follows = !this.leader().is_following;
    this.zone.follow(id, follows);
    try {
      // The request is awaited, so a refusal reaches the catch below; the toast itself is not
      // waited for.
      void this.overlays.toast(await this.api.followLeader(this.zone.id(), id, follows));
    } catch (error) {
      this.zone.follow(id, !follows);
      void this.overlays.toastFailure(error, { position: follows ? 'middle' : 'top' });
    }
  });
}
