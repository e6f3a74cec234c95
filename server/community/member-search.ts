import type { MemberSummary } from '../../src/records/members.ts';
import { folded } from '../../src/text/folded.ts';
import type { Database } from '../data/database.ts';
import { People } from './people.ts';
import type { Detail } from './people.ts';
import type { Viewer } from './viewer.ts';

/** What a search for people reads. A mask is never found, neither by its own name nor by its owner's. */
const fields = ['name', 'company_name', 'designation', 'location'] as const;
export type SearchField = (typeof fields)[number];

interface Search {
  /** One text, or two that must both be found. */
  texts: readonly string[];
  /** Where the first text must stand; anywhere when left out. */
  field?: SearchField;
  /** Only members of this zone, or only those who are not in it yet. */
  zone?: number;
  outside?: boolean;
  /** Whoever searches is no news to themselves. */
  except?: number;
  /** The text is the beginning of a name, as far as it was typed. */
  isBegun?: boolean;
}

/** For ORDER BY: whoever types "ra" means Ravi rather than Indira. */
export const likelyFirst = (name: string, text: string) => `instr(' ' || ${name}, ' ' || ${text}) = 0`;

/** Nothing is said of the fields when no text was asked for. */
type Counts = { users: number } & Partial<Record<SearchField, number>>;

interface Slice {
  page: number;
  page_size: number;
}

/** What lists of people show of each. */
const details: Detail[] = ['designation', 'age', 'city', 'country', 'attribute_2', 'membership_role'];

/** The ids of all whom a search finds. */
export function membersFound(db: Database, search: Search): number[] {
  return db.column<number>(`SELECT member_id ${found(search)}`, valuesOf(search));
}

/** How many a search finds, and how many of them in each field: one walk through the directory for all. */
export function countFound(db: Database, search: Search): Counts {
  const inFields = search.texts[0].trim()
    ? fields.map(field => `, total(instr(${field}, :first) > 0) AS ${field}`)
    : [];
  return db.one(`SELECT count(*) AS users ${inFields.join('')} ${found(search)}`, valuesOf(search))!;
}

/** One page of people, by name; those without a name come last. */
export function peopleFound(
  people: People,
  search: Search,
  { page, page_size }: Slice,
  shown: Detail[] = [],
): MemberSummary[] {
  const order = search.isBegun ? `${likelyFirst('name', ':first')}, name` : 'nameless, name';
  const ids = people.db.column<number>(
    `SELECT member_id ${found(search)} ORDER BY ${order}, member_id LIMIT :size OFFSET :skip`,
    { ...valuesOf(search), size: page_size, skip: (page - 1) * page_size },
  );
  people.load(ids);
  return ids.map(id => people.summary(id, ...shown));
}

/** Whom a member is likely to mention: those spoken with last, and then whoever comes first by name. */
export function likelyMentioned(db: Database, viewer: Viewer, slice: Slice): MemberSummary[] {
  const spokenWith = db.column<number>(
    `SELECT member_id FROM chats JOIN directory ON member_id = CASE first_id WHEN :viewer THEN second_id ELSE first_id END
      WHERE (first_id = :viewer OR second_id = :viewer) AND name <> ''
      ORDER BY (SELECT max(id) FROM messages WHERE chat_id = chats.id) DESC LIMIT :size`,
    { viewer: viewer.identityId, size: slice.page_size },
  );
  const people = new People(db, viewer);
  people.load(spokenWith);
  const byName = peopleFound(people, { texts: [''], field: 'name' }, slice);
  const others = byName.filter(({ id }) => !spokenWith.includes(Number(id)));
  return [...spokenWith.map(id => people.summary(id)), ...others].slice(0, slice.page_size);
}

/** People with all that their row shows; for an invitation with their address too. */
export function directoryPage(people: People, search: Search, slice: Slice): MemberSummary[] {
  return peopleFound(people, search, slice, search.outside ? [...details, 'email'] : details);
}

/**
 * The same search in general and field by field, each list with the same page. Nobody is looked for in a field where `counted`
 * found none.
 */
export function directoryByField(
  people: People,
  search: Search,
  slice: Slice,
  counted = search.texts[0].trim() ? countFound(people.db, search) : undefined,
) {
  const matches = (field: SearchField) => (counted?.[field] ? directoryPage(people, { ...search, field }, slice) : []);
  return {
    users: directoryPage(people, search, slice),
    name: matches('name'),
    company_name: matches('company_name'),
    designation: matches('designation'),
    location: matches('location'),
  };
}

function found({ field }: Search): string {
  const first = field ? `${field} <> '' AND instr(${field}, :first)` : 'instr(texts, :first)';
  return `FROM directory WHERE ${first} AND instr(texts, :second) AND member_id <> :except
    AND (:zone IS NULL OR :outside <> EXISTS (SELECT 1 FROM zone_members WHERE zone_id = :zone AND zone_members.member_id = directory.member_id))`;
}

function valuesOf({ texts, zone, outside = false, except = 0 }: Search) {
  // The directory has no commas: rows show "Pune, India", where the membership card has a field for each.
  const [first, second = ''] = texts.map(text => folded(text.replaceAll(',', '')).trim());
  return { first, second, zone: zone ?? null, outside, except };
}
