import type { MemberSummary } from '../../src/records/members.ts';
import type { Database } from '../data/database.ts';
import { People } from './people.ts';
import type { Detail } from './people.ts';
import type { Viewer } from './viewer.ts';

/** What a search for people reads. A mask is never found, neither by its own name nor by its owner's. */
const fields = {
  name: 'name',
  company_name: 'attribute_2',
  designation: 'designation',
  location: "display_location || ' ' || city || ' ' || country",
};
export type SearchField = keyof typeof fields;

const anywhere = Object.values(fields).join(' || char(10) || ');

interface Search {
  /** One text, or two that must both be found. */
  texts: string[];
  /** Where the first text must stand; anywhere when left out. */
  field?: SearchField;
  /** Only members of this zone, or only those who are not in it yet. */
  zone?: number;
  outside?: boolean;
}

interface Slice {
  page: number;
  page_size: number;
}

/** What lists of people show of each. */
const details: Detail[] = ['designation', 'age', 'city', 'country', 'attribute_2', 'membership_role'];

/** The ids of all whom a search finds. */
export function membersFound(db: Database, search: Search): number[] {
  return db.column<number>(`SELECT members.id ${found(search)}`, valuesOf(search));
}

export function countFound(db: Database, search: Search): number {
  return db.value<number>(`SELECT count(*) ${found(search)}`, valuesOf(search))!;
}

/** One page of people, by name; those without a name come last. */
export function peopleFound(
  db: Database,
  viewer: Viewer,
  search: Search,
  { page, page_size }: Slice,
  shown: Detail[] = [],
): MemberSummary[] {
  const ids = db.column<number>(
    `SELECT members.id ${found(search)} ORDER BY name = '', fold(name), members.id LIMIT :size OFFSET :skip`,
    { ...valuesOf(search), size: page_size, skip: (page - 1) * page_size },
  );
  const people = new People(db, viewer);
  people.load(ids);
  return ids.map(id => people.summary(id, ...shown));
}

/** People with all that their row shows; for an invitation with their address too. */
export function directoryPage(db: Database, viewer: Viewer, search: Search, slice: Slice): MemberSummary[] {
  return peopleFound(db, viewer, search, slice, search.outside ? [...details, 'email'] : details);
}

/** The same search in general and field by field, each list with the same page. */
export function directoryByField(db: Database, viewer: Viewer, search: Search, slice: Slice) {
  const matches = (field: SearchField) =>
    search.texts[0].trim() ? directoryPage(db, viewer, { ...search, field }, slice) : [];
  return {
    users: directoryPage(db, viewer, search, slice),
    name: matches('name'),
    company_name: matches('company_name'),
    designation: matches('designation'),
    location: matches('location'),
  };
}

function found({ field }: Search): string {
  const column = field ? fields[field] : anywhere;
  return `FROM members JOIN identities ON identities.id = members.id
    WHERE status = 'active' AND ${column} <> '' AND instr(fold(${column}), :first) AND instr(fold(${anywhere}), :second)
      AND (:zone IS NULL OR :outside <> (members.id IN (SELECT member_id FROM zone_members WHERE zone_id = :zone)))`;
}

function valuesOf({ texts, zone, outside = false }: Search) {
  const [first, second = ''] = texts.map(text => text.trim().toLowerCase());
  return { first, second, zone: zone ?? null, outside };
}
