import type { Person } from './people.ts';

const women = [
  'Aditi',
  'Ananya',
  'Bina',
  'Charu',
  'Divya',
  'Geeta',
  'Indira',
  'Jaya',
  'Maya',
  'Nandini',
  'Pooja',
  'Rekha',
  'Shanti',
  'Usha',
  'Veena',
];
const men = [
  'Aarav',
  'Anand',
  'Arun',
  'Balbir',
  'David',
  'Deepak',
  'Faisal',
  'Harish',
  'Joseph',
  'Kabir',
  'Manoj',
  'Naveen',
  'Sahil',
  'Sanjay',
  'Yusuf',
];
// "mar" finds several people by each of name, place, position and company.
const lastNames = [
  'Bose',
  'Das',
  'Fernandes',
  'Gupta',
  'Kumar',
  'Kulkarni',
  'Mathew',
  'Naidu',
  'Patel',
  'Reddy',
  'Sharma',
];
const places: [string, string][] = [
  ['Whitefield', 'Bengaluru'],
  ['Marine Drive', 'Mumbai'],
  ['T. Nagar', 'Chennai'],
  ['Gachibowli', 'Hyderabad'],
  ['Kothrud', 'Pune'],
  ['Gariahat', 'Kolkata'],
];
const work = ['Teacher', 'Architect', 'Doctor', 'Software engineer', 'Marine engineer', 'Harbour pilot', 'Lawyer'];
const companies = ['Harbour Works', 'Lumen Studio', 'Hill Clinic', 'Tidal Research', 'Marigold Books'];
const pictures = {
  female: ['aditi', 'divya', 'maya', 'pooja', 'rekha'],
  male: ['anand', 'balbir', 'david', 'harish', 'kabir', 'manoj', 'sahil'],
};

/** A community has more members than fit on a screen. Some of them tell little about themselves. */
export const neighbours: Person[] = Array.from({ length: 120 }, (_, n) => {
  const gender = n % 2 ? 'male' : 'female';
  const firstName = (n % 2 ? men : women)[Math.floor(n / 2) % 15];
  const faces = pictures[gender];
  return {
    key: `member${n + 1}`,
    name: n === 57 ? '' : `${firstName} ${lastNames[n % lastNames.length]}`,
    // Who is drawn under the own first name gets that face.
    picture:
      n % 5 === 3
        ? undefined
        : `person-${faces.find(face => face === firstName.toLowerCase()) ?? faces[n % faces.length]}`,
    gender: n % 40 === 25 ? 'other' : gender,
    dob: n % 9 === 5 ? undefined : `${1960 + (n % 43)}-${String((n % 12) + 1).padStart(2, '0')}-15`,
    place: n % 11 === 7 ? undefined : places[n % places.length],
    work: work[n % work.length],
    company: companies[n % companies.length],
    year: String(1984 + (n % 40)),
    days: 20 + 9 * n,
  };
});
