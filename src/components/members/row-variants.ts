import type { MemberSummary } from '../../records/members';
import type { FieldKey } from '../membership/field-rules';

/** Place is city and country. */
type Fact = 'designation' | 'age' | 'place' | 'employer';

/** In what the lists of members differ. */
export interface RowVariant {
  /** Below the name, and below that. */
  second: readonly Fact[];
  third: readonly Fact[];
  /** Only what the member's role shows to others. */
  byRole: boolean;
  /** Each word begins with a capital, but those of the employer. */
  capitals: boolean;
  /** The row opens the member's profile, or takes the member into a choice. */
  tap: 'opens' | 'picks';
}

/** People found by a search, in the company list by their employer. */
export const FOUND: RowVariant = {
  second: ['designation'],
  third: ['age', 'place'],
  byRole: true,
  capitals: false,
  tap: 'opens',
};
export const FOUND_BY_COMPANY: RowVariant = { ...FOUND, third: ['employer'] };

export const INFLUENCERS: RowVariant = {
  second: ['designation', 'age', 'place'],
  third: [],
  byRole: false,
  capitals: false,
  tap: 'opens',
};

/** Members to invite into a zone, in most lists of a search with what they do. */
export const INVITED: RowVariant = { second: [], third: ['age', 'place'], byRole: false, capitals: true, tap: 'picks' };
export const INVITED_BY_COMPANY: RowVariant = { ...INVITED, second: ['designation'], third: ['employer'] };
export const INVITED_BY_MATCH: RowVariant = { ...INVITED, second: ['designation'] };

export const ZONE_MEMBERS: RowVariant = {
  second: ['age', 'place'],
  third: [],
  byRole: false,
  capitals: true,
  tap: 'opens',
};
export const FOLLOWERS: RowVariant = { ...ZONE_MEMBERS, capitals: false };
export const MEETING: RowVariant = { second: [], third: [], byRole: false, capitals: false, tap: 'picks' };

/** What a role calls the facts that it shows or hides; an employer that a list names is always shown. */
const FIELDS: Partial<Record<Fact, FieldKey>> = { designation: 'designation', age: 'age', place: 'location' };

/** One line of a row, of those facts that the member has given. `shown` are the fields that others may see. */
export function factLine(member: MemberSummary, facts: readonly Fact[], shown?: ReadonlySet<FieldKey>): string {
  return facts
    .filter(fact => {
      const field = FIELDS[fact];
      return !shown || !field || shown.has(field);
    })
    .flatMap(fact => factOf(member, fact))
    .filter(Boolean)
    .join(', ');
}

function factOf(member: MemberSummary, fact: Fact): (string | number | undefined)[] {
  // A mask says where it is and nothing else.
  if (member.user_mode === 'AVATAR' && fact !== 'place') return [];
  switch (fact) {
    case 'designation':
      return [member.designation];
    case 'age':
      return [member.age];
    case 'employer':
      return [member.attribute_2];
    case 'place':
      return [member.city, member.country];
  }
}
