/*
 * Makes 120 members by arithmetic instead of writing them out. Each property repeats at its own
 * interval, so gaps such as a missing picture, birthday or place fall on different members.
 * Nothing is random: the same index gives the same person, and the drawing of faces relies on that
 * when it works out sex and age from the index again.
 */
import type { Person } from './people.ts';

// No first name comes twice. "mar" finds several people by each of name, place, position and company.
const women = names(`
  Aditi Bose, Marina Lobo, Devika Warrier, Aparna Bhat, Nisha Thakur, Latha Kumar, Farah Mirza, Komal Saxena, Ishita Ghosh,
  Sudha Ranganathan, Bhavna Shah, Annie Varghese, Yamini Chetty, Jyoti Yadav, Reshma Kazi, Pallavi Sinha, Hema Subramanian,
  Charu Mehta, Usha Kumari, Geeta Solanki, Amrita Kaur, Maya Kurup, Sneha Gokhale, Deepa Raman, Nilufer Irani, Riya Mandal,
  Kalpana Reddy, Elsa Pereira, Veena Acharya, Anjali Joshi, Swati Tambe, Padma Naidu, Indu Chauhan, Sara Kuriakose,
  Manjula Shetty, Bina Das, Rukmini Kumar, Neha Marar, Parul Desai, Jaya Murthy, Uma Sastry, Aisha Siddiqui, Roshni Patel,
  Divya Gowda, Savita Kamble, Malini Iyengar, Kiran Sodhi, Shanti Oraon, Pooja Agarwal, Rekha Dutta, Archana Pillai,
  Supriya Mahanta, Naina Kapoor, Mithila Pawar, Radha Vaidya, Sonal Parmar, Nandini Bora, Prerna Jain, Shreya Basu, Sangeeta Roy`);
const men = names(`
  Aarav Das, Anand Gupta, Thomas Eapen, Deepak Kumar, Jaspal Singh, Nikhil Prabhu, Omar Marfatia, Girish Hebbar, Vinod Salvi,
  Karthik Sundaram, Sahil Arora, Abbas Lokhandwala, Mahesh Kumar, Rohan Pinto, Chetan Gawde, Satish Menon, Baldev Singh,
  Pranav Joshi, Uday Chavan, Faisal Qadri, Dinesh Pai, Lalit Tiwari, Zubin Daruwala, Arun Kumar, Hemant Dave, Jacob Cherian,
  Kunal Bose, Madhav Kelkar, Yash Thakkar, Sandeep Lal, Gopal Sahu, Adil Shaikh, Naveen Shetty, Tarun Goswami, Bharat Solanki,
  Manoj Reddy, David Mathew, Suresh Mane, Irshad Alam, Ajay Bhosale, Harpal Singh, Varun Nadkarni, Ganesh Kamat, Sanjay Patel,
  Eknath Patil, Joseph Fernandes, Vivek Tandon, Wasim Bhat, Prakash Nayak, Amit Khatri, Siddharth Barua, Mohan Ballal,
  Kabir Talwar, Harish Naidu, Ramesh Yadav, Yusuf Lakdawala, Alok Mishra, Jatin Malhotra, Sameer Dalvi, Nakul Bhandari`);
const places: [string, string][] = [
  ['Whitefield', 'Bengaluru'],
  ['Marine Drive', 'Mumbai'],
  ['T. Nagar', 'Chennai'],
  ['Gachibowli', 'Hyderabad'],
  ['Kothrud', 'Pune'],
  ['Gariahat', 'Kolkata'],
];
const work = ['Teacher', 'Architect', 'Doctor', 'Software engineer', 'Marketing manager', 'Nurse', 'Lawyer'];
const companies = ['Harbour Works', 'Lumen Studio', 'Hill Clinic', 'Tidal Research', 'Marigold Books'];

/** A community has more members than fit on a screen. Some of them tell little about themselves. */
export const neighbours: Person[] = Array.from({ length: 120 }, (_, n) => {
  // Even indexes take women's names and odd ones men's, so each list needs 60 names. The name
  // keeps to this even where the gender is stored as 'other'.
  const gender = n % 2 ? 'male' : 'female';
  const born = yearOfBirth(n);
  // Index 2 becomes member3, Marina Lobo, a doctor at Hill Clinic in T. Nagar, born 1997-03-15,
  // with the year 2019, who joined 38 days ago.
  return {
    key: `member${n + 1}`,
    name: n === 57 ? '' : (n % 2 ? men : women)[Math.floor(n / 2)],
    picture: n % 5 === 3 ? undefined : `faces/${n}`,
    role: n % 40 === 14 ? 'staff' : undefined,
    gender: n % 30 === 25 ? 'other' : gender,
    dob: n % 9 === 5 ? undefined : `${born}-${String((n % 12) + 1).padStart(2, '0')}-15`,
    place: n % 11 === 7 ? undefined : places[n % places.length],
    work: work[n % work.length],
    company: companies[n % companies.length],
    year: String(born + 22),
    days: 20 + 9 * n,
  };
});

/** All ages from 25 to 67, the younger ones more often, and nobody beside somebody of the same age. */
export function yearOfBirth(n: number): number {
  // As 37 and 60 share no divisor, the remainder takes all 60 values before it repeats, so n and n
  // + 60 are born in the same year. Remainders 0 to 4 all give 2001, while 59 gives 1960: the
  // power makes steps small at first and larger later. Index 2 has remainder 14, and 14 ** 1.5 /
  // 11 is 4.76, hence 1997.
  return 2001 - Math.floor(((n * 37) % 60) ** 1.5 / 11);
}

function names(text: string): string[] {
  return text.split(',').map(name => name.trim());
}
