import { wordsIn } from '../../src/records/common.ts';
import type { Id } from '../../src/records/common.ts';
import type { MemberSummary } from '../../src/records/members.ts';
import type { MembershipField } from '../../src/records/settings.ts';
import { receivedForm } from '../../src/text/mentions.ts';
import { getYears } from '../../src/text/times.ts';
import type { Database } from '../data/database.ts';
import { listValue } from '../data/database.ts';
import { imageOf } from './addresses.ts';
import { membersAlike, toldByMask } from './mask-facts.ts';
import { mentionMark, ownHost } from './mentions.ts';
import { idFor } from './viewer.ts';
import type { Viewer } from './viewer.ts';

export interface Person {
  /** The identity: a member's id, or its negative for the member's mask. */
  id: number;
  public_id: string;
  name: string;
  image: string | null;
  designation: string;
  attribute_2: string;
  gender: string;
  dob: string;
  display_location: string;
  city: string;
  country: string;
  membership_role: string;
  email: string | null;
  status: 'active' | 'suspended' | 'deleted';
}

/** What some lists show beside id, name and picture. Of a mask only what its card shows ever comes. */
export type Detail =
  | 'display_location'
  | 'gender'
  | 'age'
  | 'city'
  | 'country'
  | 'designation'
  | 'attribute_2'
  | 'membership_role'
  | 'email'
  | 'user_mode';

/** What the app calls whoever has no name yet. */
export const nameless = { english: 'User', hindi: 'यूज़र' };

const shownOfMasks: Detail[] = ['gender', 'country', 'membership_role', 'user_mode'];

/** The field of the membership card behind a detail. A role may keep it to the member alone. */
const fields: Partial<Record<Detail, MembershipField['key']>> = {
  age: 'age',
  display_location: 'location',
  city: 'location',
  country: 'location',
  designation: 'designation',
  // Crossed, as wherever fields meet records.
  attribute_2: 'attribute_1',
};

/** What other members see of this one's card. */
export function shownFields(db: Database, memberId: number): Set<MembershipField['key']> {
  return new Set(db.column<MembershipField['key']>('SELECT key FROM shown_fields WHERE member_id = ?', [memberId]));
}

/** Members and masks as one viewer may see them. Lives as long as a request and reads each identity once. */
export class People {
  readonly db: Database;
  readonly viewer: Viewer;
  #known = new Map<number, Person>();
  #shown = new Map<string, Set<MembershipField['key']>>();
  #alike?: ReturnType<typeof membersAlike>;

  constructor(db: Database, viewer: Viewer) {
    this.db = db;
    this.viewer = viewer;
  }

  /** Reads many at once, before a list is built. */
  load(ids: Iterable<number>): void {
    const missing = [...new Set(ids)].filter(id => !this.#known.has(id));
    if (!missing.length) return;
    const rows = this.db.all<Person>(
      `
      SELECT identities.id, public_id, name, image, designation, attribute_2, dob, display_location, city, email, status,
        coalesce(mask_gender, gender) AS gender, coalesce(mask_country, country) AS country,
        coalesce(mask_role, membership_role) AS membership_role
      FROM identities JOIN members ON members.id = member_id
      WHERE identities.id IN (SELECT value FROM json_each(?))`,
      [listValue(missing)],
    );
    for (const row of rows) this.#known.set(row.id, row);
  }

  get(id: number): Person {
    const person = this.#find(id);
    if (!person) throw new Error(`There is no identity ${id}`);
    return person;
  }

  /** Texts may still name somebody whom those who run the community have removed from the database. */
  #find(id: number): Person | undefined {
    if (!this.#known.has(id)) this.load([id]);
    return this.#known.get(id);
  }

  /** For texts: a gap in a sentence would be read as a fault. */
  nameOf(id: number, language = this.viewer.language): string {
    return this.#find(id)?.name || wordsIn(nameless, language);
  }

  idOf(id: number): Id {
    return idFor(this.viewer, this.get(id));
  }

  summary(id: number, ...details: Detail[]): MemberSummary {
    const person = this.get(id);
    const summary: MemberSummary = {
      id: idFor(this.viewer, person),
      name: person.name,
      profile_image: imageOf(this.viewer, person.image),
    };
    for (const detail of details) {
      if (id < 0 ? !shownOfMasks.includes(detail) : !this.#shows(person, detail)) continue;
      if (detail === 'age') summary.age = getYears(person.dob);
      else if (detail === 'email') summary.email = person.email ?? '';
      else if (detail === 'user_mode') summary.user_mode = id < 0 ? 'AVATAR' : 'NORMAL';
      else if (detail === 'gender' || detail === 'country' || detail === 'membership_role')
        summary[detail] = this.factsOf(id)[detail];
      else summary[detail] = person[detail];
    }
    return summary;
  }

  /** Gender, country and role, of a mask as far as it tells them. */
  factsOf(id: number): Pick<Person, 'gender' | 'country' | 'membership_role'> {
    const person = this.get(id);
    if (id > 0) return person;
    this.#alike ??= membersAlike(this.db, this.viewer);
    return toldByMask(this.#alike, person);
  }

  #shows({ id, membership_role: role }: Person, detail: Detail): boolean {
    const field = fields[detail];
    if (!field || id === this.viewer.memberId) return true;
    const shown = this.#shown.get(role) ?? shownFields(this.db, id);
    this.#shown.set(role, shown);
    return shown.has(field);
  }

  /** The author of a comment or reply. */
  author(id: number): MemberSummary {
    const summary = this.summary(id);
    return id < 0 ? { ...summary, avatar_toggle: 1, avatar_name: summary.name } : summary;
  }

  /** A stored text with its mentions as this viewer may read them. */
  text(stored: string): string {
    return this.#withLinks(stored).replace(mentionMark, (_mark, id) => {
      const person = this.#find(Number(id));
      const name = this.nameOf(Number(id));
      return person ? receivedForm({ id: idFor(this.viewer, person), name }) : `@${name}`;
    });
  }

  /** The same in plain words, for searches and notifications. */
  plainText(stored: string): string {
    return this.#withLinks(stored).replace(mentionMark, (_mark, id) => '@' + this.nameOf(Number(id)));
  }

  /** The first letters of a stored text, counted as it reads. A mention or letter that doesn't fit is left out whole. */
  beginningOf(stored: string, longest: number): string {
    let begun = '';
    for (const part of stored.split(/(\u0002-?\d+\u0003)/)) {
      const isMention = part.startsWith('\u0002');
      const read = isMention ? this.plainText(part) : part;
      const room = longest - this.plainText(begun).length;
      if (read.length > room) return isMention ? begun : begun + part.slice(0, room).replace(/[\ud800-\udbff]$/, '');
      begun += part;
    }
    return begun;
  }

  #withLinks(stored: string): string {
    return stored.replaceAll(ownHost, this.viewer.origin);
  }
}
