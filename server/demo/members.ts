import { addMask, addMember } from '../community/new-member.ts';
import { neighbours } from './neighbours.ts';
import { ago } from './seed.ts';
import type { Seed } from './seed.ts';

export interface Person {
  /** The first part of the address, by which other themes find the member. */
  key: string;
  name: string;
  picture?: string;
  role?: string;
  gender?: string;
  dob?: string;
  place?: [area: string, city: string];
  work?: string;
  company?: string;
  year?: string;
  number?: string;
  mask?: { name: string; picture?: string; } | null;
  days?: number;
  columns?: Record<string, string | number>;
}

const people: Person[] = [
  {
    key: 'asha', name: 'Asha Menon', picture: 'person-asha', gender: 'female', dob: '1991-04-12', place: ['Indiranagar', 'Bengaluru'],
    work: 'Product designer', company: 'Lumen Studio', year: '2012', number: '+91-9900011111',
    mask: { name: 'Night Owl', picture: 'scene-sea' }, days: 1130, columns: { access_control: 'FULL', profile_views: 42 },
  },
  {
    key: 'ben', name: 'Ben Thomas', picture: 'person-joseph', gender: 'male', dob: '1988-09-30', place: ['Bandra', 'Mumbai'],
    work: 'Civil engineer', company: 'Harbour Works', year: '2010', mask: { name: '' }, days: 700,
  },
  {
    key: 'chitra', name: 'Chitra Rao', gender: 'Trans-Gender', dob: '1995-01-21', place: ['Adyar', 'Chennai'],
    work: 'Data analyst', company: 'Tidal Research', year: '2017', mask: null, days: 500,
  },
  {
    key: 'lakshmi', name: 'Lakshmi Iyer', picture: 'person-lakshmi', role: 'professor', gender: 'female', dob: '1969-07-03',
    place: ['Mylapore', 'Chennai'], work: 'Professor of history', company: 'Voski', number: '+91-9876543210', days: 1500,
  },
  { key: 'dev', name: '', role: '', columns: { is_profile_complete: 0, is_first_time: 0 }, days: 3 },
  {
    key: 'farid', name: 'Farid Khan', picture: 'person-arjun', gender: 'male', place: ['Hazratganj', 'Lucknow'],
    work: 'Accountant', company: 'Ledger & Sons', columns: { status: 'suspended' }, days: 300,
  },
  {
    key: 'gita', name: 'Gita Pillai', gender: 'female', place: ['Kowdiar', 'Thiruvananthapuram'],
    work: 'Nurse', company: 'Hill Clinic', columns: { status: 'deleted' }, days: 420,
  },
  {
    key: 'meera', name: 'Meera Nair', picture: 'person-meera', gender: 'female', dob: '1993-11-08', place: ['Koramangala', 'Bengaluru'],
    work: 'Software engineer', company: 'Lumen Studio', year: '2015', mask: { name: 'Paper Boat', picture: 'scene-hills' }, days: 640,
  },
  {
    key: 'ravi', name: 'Ravi Shankar', picture: 'person-ravi', gender: 'male', dob: '1985-02-17', place: ['Jayanagar', 'Bengaluru'],
    work: 'Chef', company: 'Tamarind House', year: '2007', days: 810,
  },
  {
    key: 'fatima', name: 'Fatima Sheikh', picture: 'person-fatima', gender: 'female', dob: '1990-06-25', place: ['Banjara Hills', 'Hyderabad'],
    work: 'Architect', company: 'Studio Courtyard', year: '2013', mask: { name: 'Quiet Lamp', picture: 'scene-city' }, days: 365,
  },
  {
    key: 'gurpreet', name: 'Gurpreet Singh', picture: 'person-gurpreet', gender: 'male', dob: '1982-12-01', place: ['Model Town', 'Ludhiana'],
    work: 'Cycling coach', company: 'Five Rivers Club', year: '2004', days: 920,
  },
  {
    key: 'noor', name: 'Noor Jahan Begum Chowdhury', picture: 'person-noor', role: 'staff', gender: 'female', dob: '1998-03-14',
    place: ['Salt Lake', 'Kolkata'], work: 'Librarian', company: 'Main library', days: 210,
  },
];

export function seedMembers(seed: Seed): void {
  const everybody = [...people, ...neighbours];
  for (const person of everybody) addPerson(seed, person);
  for (const account of [...everybody.map(({ key }) => `${key}@example.org`), '+91-9876543210', 'esha@example.org']) {
    seed.db.insert('demo_accounts', { user_name: account });
  }
}

function addPerson(seed: Seed, person: Person): void {
  const { db } = seed;
  const [area, city] = person.place ?? [];
  const id = addMember(db, {
    email: `${person.key}@example.org`,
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
  db.run(`UPDATE identities SET name = :name, image = :image, designation = :work, attribute_1 = :year, attribute_2 = :company, mobile_number = :number
    WHERE id = :id`, {
    id,
    name: person.name,
    image: picture(person.picture),
    work: person.work ?? '',
    year: person.year ?? '',
    company: person.company ?? '',
    number: person.number ?? '',
  });
  if (person.mask === null) return;
  addMask(db, id);
  if (person.mask) db.run('UPDATE identities SET name = ?, image = ? WHERE id = ?', [person.mask.name, picture(person.mask.picture), -id]);
}

function picture(name?: string): string | null {
  return name ? `/demo/${name}.svg` : null;
}
