import type { Role, ZoneMember } from '../../records/zones';
import type { Labels } from '../../text/labels';

/** Everybody in a zone is a member of it, whatever else they are; the server names it only for those without another role. */
export function rolesOf({ role }: ZoneMember): Role[] {
  return role.includes('MEMBER') ? role : [...role, 'MEMBER'];
}

/** For those who lead the zone: the roles in the words of the page, MEMBER only where there is no other. */
export function roleLabels({ user, role }: ZoneMember, labels: Labels): string {
  const words: Record<Role, string> = {
    FOUNDER: labels['founder'],
    LEADER: labels[user.gender === 'female' ? 'female_leader' : 'leader'],
    MEMBER: labels['member'],
  };
  const others = role.filter(one => one !== 'MEMBER');
  return inOrder((others.length ? others : (['MEMBER'] as const)).map(one => words[one]));
}

/** For everybody else: the roles as they are known everywhere. */
export const roleNames = (member: ZoneMember): string => inOrder(rolesOf(member));

const inOrder = (texts: readonly string[]): string => [...texts].sort().join(', ');
