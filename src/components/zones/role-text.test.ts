/*
 * Checks each set of roles in both wordings: translated labels for leaders, and plain role names
 * for everybody else.
 */
import { expect, it } from 'vitest';
import type { Role, ZoneMember } from '../../records/zones';
import { roleLabels, roleNames } from './role-text';

const labels = { founder: 'Founder', leader: 'Leader', female_leader: 'Lady leader', member: 'Member' };

// The third row comes in unsorted and leaves sorted. MEMBER is added to its names but not to its
// label, and an empty list becomes MEMBER in both.
it.each<{ role: Role[]; gender?: string; label: string; names: string }>([
  { role: ['MEMBER'], label: 'Member', names: 'MEMBER' },
  { role: [], label: 'Member', names: 'MEMBER' },
  { role: ['LEADER', 'FOUNDER'], label: 'Founder, Leader', names: 'FOUNDER, LEADER, MEMBER' },
  { role: ['LEADER', 'MEMBER'], gender: 'female', label: 'Lady leader', names: 'LEADER, MEMBER' },
])('$role of a $gender member: "$label" to leaders, "$names" to others', ({ role, gender, label, names }) => {
  const member = { user: { gender }, role } as ZoneMember;
  expect(roleLabels(member, labels)).toBe(label);
  expect(roleNames(member)).toBe(names);
});
