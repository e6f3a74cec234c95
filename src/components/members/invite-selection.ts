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
  /** Who was taken out of these lists again. */
  readonly without: ReadonlySet<Id>;
}

export const NOBODY: Selection = { picked: new Map(), whole: new Set(), without: new Set() };

/** Everybody listed who is chosen, in whichever way; and who was picked in a search before. */
export function chosen({ picked, whole, without }: Selection, lists: Lists): ReadonlyMap<Id, MemberSummary> {
  const members = [...whole].flatMap(name => lists[name]).filter(({ id }) => !without.has(id));
  return members.length ? new Map([...picked, ...entries(members)]) : picked;
}

/** After a tap on a member. */
export function toggle(selection: Selection, lists: Lists, member: MemberSummary): Selection {
  const { whole } = selection;
  const picked = new Map(selection.picked);
  const without = new Set(selection.without);
  if (!chosen(selection, lists).has(member.id)) {
    picked.set(member.id, member);
    without.delete(member.id);
  } else {
    picked.delete(member.id);
    if (whole.size) without.add(member.id);
  }
  return { picked, whole, without };
}

/** After a tap on the box of a list. */
export function toggleList(selection: Selection, lists: Lists, name: ListName, isOn: boolean): Selection {
  const whole = new Set(selection.whole);
  const picked = new Map(selection.picked);
  const without = new Set(selection.without);
  for (const { id } of lists[name]) {
    without.delete(id);
    if (!isOn) picked.delete(id);
  }
  if (isOn) whole.add(name);
  else whole.delete(name);
  return whole.size ? { picked, whole, without } : { ...NOBODY, picked };
}

/** Whole lists can be invited by their names alone, except for what a search found of all, and for lists without somebody. */
export function needsNames({ whole, without }: Selection, foundBy: string): boolean {
  return without.size > 0 || (!!foundBy && whole.has('all'));
}

const entries = (members: readonly MemberSummary[]) => members.map(member => [member.id, member] as const);
