/**
 * Describes the members as plain data and lists twenty of them by hand; the neighbours are made in
 * the same shape. Nothing is stored here: the members theme reads each entry and spreads it over
 * the member, the identity and the mask. Only the key and the name are required, and what is left
 * out gets its default there. The entries differ on purpose in what they lack, so that suspended,
 * deleted, nameless and maskless members all occur. Other themes refer to these people by key, so
 * renaming a key means changing those lists too.
 */
export interface Person {
  /** The first part of the address, by which other themes find the member. */
  key: string;
  /**
   * May be empty, as for dev and one neighbour, but must be a string: the drawing of faces looks
   * at how it ends.
   */
  name: string;
  /**
   * The path below /demo/ without its ending: person-asha becomes /demo/person-asha.svg, and
   * faces/2 leads to a drawn face. Without it the identity has no image.
   */
  picture?: string;
  /**
   * Left out, it becomes 'alumni'. An empty string is kept, because only a missing value is
   * replaced; that is how dev has no role.
   */
  role?: string;
  gender?: string;
  dob?: string;
  /**
   * The area comes first. A place also sets the country to India, unless the columns name another.
   */
  place?: [area: string, city: string];
  work?: string;
  company?: string;
  /**
   * Stands on the card as attribute_1, and the company as attribute_2, which is why the extra card
   * attributes begin at 3.
   */
  year?: string;
  /**
   * Written twice, as the member's phone and as the mobile number of the identity.
   */
  number?: string;
  /**
   * Three cases: null gives no mask, leaving it out gives the one that addMask makes, and an
   * object sets the name and picture. An object without a picture clears the image, as for Ben.
   */
  mask?: { name: string; picture?: string; } | null;
  /**
   * How many days ago the member joined, 100 if left out. Asha and Lakshmi create tags up to 697
   * days old, so theirs should stay above that.
   */
  days?: number;
  /** What else stands on the membership card. */
  card?: Partial<Record<`attribute_${3 | 4 | 5 | 6 | 7}`, string>>;
  /** Columns of the member. */
  columns?: Record<string, string | number>;
}

/** Those who write most. */
export const people: Person[] = [
  {
    key: 'asha', name: 'Asha Menon', picture: 'person-asha', gender: 'female', dob: '1991-04-12', place: ['Indiranagar', 'Bengaluru'],
    work: 'Product designer', company: 'Lumen Studio', year: '2012', number: '+91-9900011111',
    mask: { name: 'Night Owl', picture: 'scene-sea' }, days: 1130,
    card: { attribute_3: 'Cycling, letterpress, bad puns' }, columns: { access_control: 'FULL', profile_views: 42 },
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
    card: { attribute_4: 'Medieval ports, oral history', attribute_5: 'Tuesday and Thursday, 4 to 6 pm' },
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
    card: { attribute_6: 'Bengali, Hindi, English, a little Urdu', attribute_7: '214' },
  },
  {
    key: 'kavya', name: 'Kavya Hegde', picture: 'person-kavya', gender: 'female', dob: '1989-08-19', place: ['Malleshwaram', 'Bengaluru'],
    work: 'Journalist', company: 'Morning Post', year: '2011', mask: { name: 'Marginalia', picture: 'scene-books' }, days: 880,
  },
  {
    key: 'tara', name: 'Tara Fernandes', picture: 'person-tara', gender: 'female', dob: '1984-05-06', place: ['Fort Kochi', 'Kochi'],
    work: 'Paediatrician', company: 'Hill Clinic', year: '2008', days: 760,
  },
  {
    key: 'rahul', name: 'Rahul Deshpande', picture: 'person-rahul', gender: 'male', dob: '1992-02-29', place: ['Kothrud', 'Pune'],
    work: 'Founder', company: 'Kite Batteries', year: '2014', days: 590,
  },
  {
    key: 'zoya', name: 'Zoya Ansari', picture: 'person-zoya', gender: 'female', dob: '1996-10-11', place: ['Clementi', 'Singapore'],
    work: 'Doctoral student', company: 'Institute of Marine Science', year: '2018', days: 330, columns: { country: 'Singapore' },
  },
  {
    key: 'vikram', name: 'Vikram Rathore', picture: 'person-vikram', gender: 'male', dob: '1979-12-24', place: ['Malviya Nagar', 'Jaipur'],
    work: 'Lawyer', company: 'Rathore & Partners', year: '2002', days: 1010,
  },
  {
    key: 'leela', name: 'Leela Krishnan', picture: 'person-leela', role: 'staff', gender: 'female', dob: '1954-01-30', place: ['Jayanagar', 'Bengaluru'],
    work: 'Retired headmistress', company: 'Lake School', year: '1976', days: 1200,
  },
  {
    key: 'imran', name: 'Imran Qureshi', picture: 'person-imran', gender: 'male', dob: '1987-07-15', place: ['Andheri', 'Mumbai'],
    work: 'Harbour pilot', company: 'Harbour Works', year: '2009', days: 450,
  },
  {
    key: 'esther', name: 'Esther Mathew', picture: 'person-esther', gender: 'female', dob: '1991-03-03', place: ['Bandra', 'Mumbai'],
    work: 'Music teacher', company: 'Blue Door School', year: '2013', days: 270,
  },
];
