import type { Person } from './members.ts';

const firstNames = [
  'Aarav', 'Aditi', 'Ananya', 'Arun', 'Bina', 'Charu', 'Deepak', 'Divya', 'Esther', 'Faisal', 'Geeta', 'Harish', 'Imran', 'Indira', 'Jaya',
  'Joseph', 'Kabir', 'Kavya', 'Leela', 'Manoj', 'Maya', 'Nandini', 'Naveen', 'Pooja', 'Rahul', 'Rekha', 'Sahil', 'Shanti', 'Tara', 'Vikram',
];
const lastNames = ['Bose', 'Das', 'Fernandes', 'Gupta', 'Joshi', 'Kulkarni', 'Mathew', 'Naidu', 'Patel', 'Reddy', 'Sharma'];
const places: [string, string][] = [
  ['Whitefield', 'Bengaluru'], ['Andheri', 'Mumbai'], ['T. Nagar', 'Chennai'], ['Gachibowli', 'Hyderabad'], ['Kothrud', 'Pune'], ['Gariahat', 'Kolkata'],
];
const work = ['Teacher', 'Architect', 'Doctor', 'Software engineer', 'Journalist', 'Harbour pilot', 'Lawyer'];
const companies = ['Harbour Works', 'Lumen Studio', 'Hill Clinic', 'Tidal Research', 'Morning Post'];
const pictures = ['person-arjun', 'person-fatima', 'person-gurpreet', 'person-joseph', 'person-lakshmi', 'person-meera', 'person-noor', 'person-ravi'];

/** A community has more members than fit on a screen. Some of them tell little about themselves. */
export const neighbours: Person[] = Array.from({ length: 120 }, (_, n) => ({
  key: `member${n + 1}`,
  name: n === 57 ? '' : `${firstNames[n % firstNames.length]} ${lastNames[n % lastNames.length]}`,
  picture: n % 4 === 3 ? undefined : pictures[n % pictures.length],
  gender: ['female', 'male', 'other'][n % 3],
  dob: n % 9 === 5 ? undefined : `${1960 + n % 43}-${String(n % 12 + 1).padStart(2, '0')}-15`,
  place: n % 11 === 7 ? undefined : places[n % places.length],
  work: work[n % work.length],
  company: companies[n % companies.length],
  year: String(1984 + n % 40),
  days: 20 + 9 * n,
}));

// One search text that finds people by name, company, position and place.
Object.assign(neighbours[10], { name: 'Harbour Singh' });
Object.assign(neighbours[20], { place: ['Harbour Road', 'Kochi'] });
