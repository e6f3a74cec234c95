/*
 * Turns the descriptions of people and neighbours into members, each with an identity of the same
 * id and, unless refused, a mask under the negative id. Only when all are stored does it list the
 * accounts and let Asha block a neighbour, since the block needs both ids.
 */
import { addMask, addMember } from '../community/new-member.ts';
import { neighbours } from './neighbours.ts';
import { people } from './people.ts';
import type { Person } from './people.ts';
import { ago, memberNamed } from './seed.ts';
import type { Seed } from './seed.ts';

export function seedMembers(seed: Seed): void {
  const everybody = [...people, ...neighbours];
  for (const person of everybody) addPerson(seed, person);
  for (const account of [...everybody.map(({ key }) => `${key}@example.org`), '+91-9876543210', 'esha@example.org']) {
    seed.db.insert('demo_accounts', { user_name: account });
  }
  seed.db.insert('blocks', { identity_id: memberNamed(seed, 'asha'), blocked_id: memberNamed(seed, 'member30') });
}

function addPerson(seed: Seed, person: Person): void {
  const { db } = seed;
  const [area, city] = person.place ?? [];
  // The person's own columns come last and win over the defaults: Zoya's country is Singapore,
  // although a city alone would give India.
  const id = addMember(db, {
    email: `${person.key}@example.org`,
    phone: person.number,
    created_at: ago(seed, { days: person.days ?? 100 }),
    membership_role: person.role ?? 'alumni',
    gender: person.gender ?? '',
    dob: person.dob ?? '',
    display_location: city ? `${area}, ${city} ...` : '',
    city: city ?? '',
    country: city ? 'India' : '',
    is_profile_complete: 1,
    is_first_time: 0,
    ...person.columns,
  });
  db.update('identities', id, {
    name: person.name,
    image: picture(person.picture),
    designation: person.work,
    attribute_1: person.year,
    attribute_2: person.company,
    mobile_number: person.number,
    ...person.card,
  });
  // Null means no mask at all. Left out, the mask stays as addMask made it; an object replaces its
  // name and picture, even with an empty name.
  if (person.mask === null) return;
  addMask(db, id);
  if (person.mask)
    db.run('UPDATE identities SET name = ?, image = ? WHERE id = ?', [
      person.mask.name,
      person.mask.picture ? `/masks/${String(person.mask.picture).padStart(2, '0')}.png` : null,
      -id,
    ]);
}

function picture(name?: string): string | null {
  return name ? `/demo/${name}.svg` : null;
}
