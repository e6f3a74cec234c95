import { inject, Injectable } from '@angular/core';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import type { MemberProfile } from '../../records/members';
import { ZONE_IS_FULL } from '../../records/refusals';
import type { Zone, ZoneStatus } from '../../records/zones';
import type { Labels } from '../../text/labels';

export function isLimitMessage(text: string): boolean {
  return Object.values(ZONE_IS_FULL).some(beginning => text.includes(beginning));
}

/** Somebody who neither founded nor leads the zone. Nobody counts as one before the zone's status has come. */
export function isPlain(status: ZoneStatus | null, me: MemberProfile | null): boolean {
  return !!status && status.user.email === me?.email && status.role.includes('MEMBER');
}

/** Tells that a private zone has no room for those who are being invited. */
@Injectable({ providedIn: 'root' })
export class MemberLimit {
  private readonly overlays = inject(Overlays);
  private readonly me = inject(ProfileService).me;

  /** True when the member wants to ask for more room, which plain members can't. `words` are the server's, if it refused. */
  async tell(zone: Zone, status: ZoneStatus | null, labels: Labels, words?: string): Promise<boolean> {
    const asksAdmin = !words && isPlain(status, this.me());
    const advice = labels[asksAdmin ? 'contact_admin' : 'send_approval_request'];
    const message = words ?? `${labels['exceeded_limit_of']}${zone.member_limit}${advice}`;
    const buttons: Record<string, string> = { cancel: labels['cancel'], okay: labels['okay'] };
    if (asksAdmin) delete buttons['cancel'];
    const answer = await this.overlays.ask({ message, buttons });
    return answer === 'okay' && !asksAdmin;
  }
}
