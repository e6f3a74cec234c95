import type { Id } from '../../records/common';
import type { MemberSummary } from '../../records/members';

/** The lists of a search, by the names that whole ones are invited by. */
export type ListName = 'all' | 'name' | 'company' | 'designation' | 'location';
/** Their members, as far as they have been loaded. */
export type Lists = Readonly<Record<ListName, readonly MemberSummary[]>>;

/** Who is to be invited. */
export interface Selection {
  /** One by one. */
  readonly picked: ReadonlyMap<Id, MemberSummary>;
  /** Lists whose box was ticked: everybody in them, loaded or not. */
  readonly whole: ReadonlySet<ListName>;
}

export const NOBODY: Selection = { picked: new Map(), whole: new Set() };

/** Everybody listed who is chosen, in whichever way; and who was picked in a search before. */
export function chosen({ picked, whole }: Selection, lists: Lists): ReadonlyMap<Id, MemberSummary> {
  const members = [...whole].flatMap(name => lists[name]);
  return members.length ? new Map([...picked, ...entries(members)]) : picked;
}

/** After a tap on a member. Whoever is taken out of a whole list leaves the others of it picked one by one. */
export function toggle(selection: Selection, lists: Lists, member: MemberSummary): Selection {
  const all = chosen(selection, lists);
  if (!all.has(member.id)) return { ...selection, picked: new Map([...selection.picked, [member.id, member]]) };
  const broken = [...selection.whole].filter(name => lists[name].some(({ id }) => id === member.id));
  const picked = new Map([...selection.picked, ...entries(broken.flatMap(name => lists[name]))]);
  picked.delete(member.id);
  return { picked, whole: new Set([...selection.whole].filter(name => !broken.includes(name))) };
}

/** After a tap on the box of a list. `isPart`: the list is what a search found of all, which can't be invited as a whole. */
export function toggleList(
  selection: Selection,
  lists: Lists,
  name: ListName,
  isOn: boolean,
  isPart: boolean,
): Selection {
  const whole = new Set(selection.whole);
  const picked = new Map(selection.picked);
  if (isOn && isPart) lists[name].forEach(member => picked.set(member.id, member));
  else if (isOn) whole.add(name);
  else {
    whole.delete(name);
    lists[name].forEach(({ id }) => picked.delete(id));
  }
  return { picked, whole };
}

const entries = (members: readonly MemberSummary[]) => members.map(member => [member.id, member] as const);
