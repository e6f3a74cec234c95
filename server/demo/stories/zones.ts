/*
 * Holds the demo community's zones as plain data and exports them as one list. Two source arrays,
 * one for public and one for private zones, leave the type out; the export at the end joins them,
 * public first, and stamps the type on a copy of each entry. People appear by short name in the
 * role and follower maps, while larger crowds are given as number ranges. Text from the articles
 * and the follower lists are worked out once, as the module loads, so an error thrown there stops
 * the import.
 */
import type { Role, ZoneType } from '../../../src/records/zones.ts';
import { read } from './articles.ts';
import { neighbours } from './card.ts';

/**
 * One zone as the demo describes it. Times are counted in days relative to the present instead of
 * being written as dates, and whatever has no field of its own goes into `columns`. The optional
 * fields are left out, not set to null, when a zone has nothing to say there.
 */
export interface DemoZone {
  /**
   * Works as a key as well as a label: cards in this-week.ts point to their zone by this exact
   * text, as with 'Sunday Riders', 'Design Circle' and 'Silver Jubilee'. Change such a name in
   * both places, and keep names unique across the two lists below.
   */
  name: string;
  zone_type: ZoneType;
  description: string;
  /**
   * A bare picture name without folder or ending, unlike `master_invite_attachment` in `columns`,
   * which takes a full path such as '/demo/scene-art.svg'.
   */
  picture?: string;
  /** Above the zone's page, where a square picture would be cut. */
  cover?: string;
  /**
   * Tags that are not new. Design Circle keeps 'letterpress' and 'pottery' in `newTags` alone and
   * does not repeat them here.
   */
  tags?: string[];
  /** Added since the others last looked. */
  newTags?: string[];
  /**
   * Short name to roles. Being a record, it holds a person once per zone, so somebody with two
   * roles needs one array with both, not a second entry.
   */
  members: Record<string, Role[]>;
  /** Neighbours who belong to it too, from the first number to the last. */
  neighbours?: [first: number, last: number];
  /** Leaders with those who follow them here. */
  followers?: Record<string, string[]>;
  /**
   * Short names, as in `members`. The type does not tie the two together, so a misspelt name still
   * compiles.
   */
  muted?: string[];
  /**
   * Keys are free text to the compiler, so a typo passes unnoticed. Values are strings or numbers,
   * which is why `content_sharable` is switched off with 0 and not with false.
   */
  columns?: Record<string, string | number>;
  /**
   * Counts from the present and may be negative: 190 lies well ahead, 1 is tomorrow, and -6 makes
   * Flat Hunt a zone that ran out six days ago. Test for undefined, not for truthiness, or 0 would
   * look like no expiry.
   */
  expiresInDays?: number;
  /** Deleted since; its cards are still there. */
  closedDaysAgo?: number;
}

/**
 * The four role arrays are shared by reference between entries, and the copies made for the export
 * are shallow. Changing one in place would change the roles of everybody who uses it.
 */
const founder: Role[] = ['FOUNDER'];
const leader: Role[] = ['LEADER'];
/**
 * Founding a zone does not imply leading it here: Bengaluru Makers has meera as founder and ravi
 * as leader. Whoever does both needs this array.
 */
const both: Role[] = ['FOUNDER', 'LEADER'];
const member: Role[] = ['MEMBER'];

/**
 * Becomes the public part of the export, in this order. Follower ranges stay inside the zone's own
 * range: Sunday Riders spans 40 to 61, and its leaders draw on 40 to 46 and 50 to 58. Widen the
 * zone's range first if followers are to come from outside it.
 */
const open: Omit<DemoZone, 'zone_type'>[] = [
  {
    name: 'Bengaluru Makers',
    picture: 'scene-desk',
    tags: ['design', 'engineering', 'bengaluru'],
    description: `People who build things in and around Bengaluru. Bring what you are working on, above all if it doesn’t work yet.\nHow an evening goes: ${read('makers')}`,
    members: { meera: founder, asha: member, ravi: leader, ben: member },
    neighbours: [1, 34],
    columns: { video_room: 'makers', master_invite_attachment: '/demo/scene-desk.svg' },
  },
  {
    name: 'Sunday Riders',
    picture: 'scene-bike',
    cover: 'scene-hills',
    tags: ['cycling', 'running'],
    description: 'An easy ride every Sunday at six. We wait for everybody, and for the tea.',
    members: { gurpreet: both, asha: leader, ben: member, kavya: member },
    neighbours: [40, 61],
    followers: { gurpreet: ['asha', ...neighbours(40, 46)], asha: neighbours(50, 58) },
  },
  {
    name: 'Bird Count',
    picture: 'scene-lake',
    tags: ['birdwatching', 'wildlife', 'photography'],
    description: 'One weekend, all lakes, every wing. Write down what you see, where, and how many.',
    members: { tara: founder, leela: leader, asha: member, zoya: member },
    neighbours: [3, 30],
  },
  {
    name: 'Filter Coffee Society',
    picture: 'scene-coffee',
    tags: ['filtercoffee', 'food'],
    description: 'Brass, chicory and strong opinions. कॉफ़ी पर बातें, बातों पर कॉफ़ी।',
    members: { ravi: both, asha: member, lakshmi: member, noor: member },
    neighbours: [70, 88],
  },
  {
    name: 'City Circles',
    picture: 'scene-city',
    description: 'All zones that are open to everybody.',
    members: { lakshmi: founder },
    columns: { zone_meta_type: 'COLLECTIVE_PARENT' },
  },
  {
    name: 'First Job, First Year',
    picture: 'scene-class',
    tags: ['careers', 'internships', 'mentoring'],
    description: 'Questions nobody dares to ask in the office. Ask them here.',
    members: { rahul: founder, kavya: leader, meera: member },
    neighbours: [10, 72],
  },
  {
    name: 'पुस्तक चौपाल',
    picture: 'scene-books',
    tags: ['books', 'काम', 'poetry'],
    description: 'हर महीने एक किताब, हर शुक्रवार एक कविता। हिंदी में पढ़ने और लिखने वालों के लिए।',
    members: { noor: both, vikram: leader },
    neighbours: [90, 111],
  },
  {
    name: 'Repair Café',
    tags: ['secondhand', 'electricvehicles'],
    description: 'Bring the toaster. We have a soldering iron and patience.',
    members: { ben: founder, imran: member },
    neighbours: [5, 14],
  },
  {
    name: 'Rain Pictures',
    picture: 'scene-rain',
    tags: ['photography', 'monsoon'],
    description: 'One picture a day while it rains.',
    members: { kavya: founder, fatima: member },
    neighbours: [60, 78],
  },
  {
    name: "Founders' Table",
    picture: 'scene-chip',
    cover: 'battery',
    tags: ['startups', 'fundraising', 'hiring'],
    description: 'Eight chairs, no slides. For everybody who pays salaries or would like to.',
    members: { rahul: both, meera: member },
    neighbours: [33, 45],
  },
  {
    name: 'Balcony Farmers',
    picture: 'balcony',
    tags: ['gardening', 'balconies'],
    description: 'Tomatoes on the fourth floor, and what the crows think of it.',
    members: { leela: founder, ravi: member },
    neighbours: [100, 120],
  },
  {
    name: 'Night Sky',
    picture: 'scene-night',
    tags: ['nightsky', 'astronomy'],
    description: 'We drive until the street lamps end.',
    members: { chitra: founder, zoya: member },
    neighbours: [22, 38],
  },
  {
    name: 'Slow Trains',
    picture: 'scene-train',
    tags: ['trains', 'travel'],
    description: 'Window seats, wrong platforms and the best vada of every junction.',
    members: { vikram: founder, imran: leader },
    neighbours: [48, 64],
  },
  {
    name: 'Open Mic',
    picture: 'scene-music',
    cover: 'concert',
    tags: ['music', 'singing', 'ghazals'],
    description: 'Five minutes each, every second Saturday. Out of tune is in.',
    members: { esther: founder, kavya: member },
    neighbours: [80, 97],
  },
  {
    name: 'Corner Chess',
    picture: 'scene-chess',
    cover: 'bench',
    tags: ['chess', 'boardgames'],
    description: 'A board, a bench, a tree. Beginners get the shade.',
    members: { imran: founder },
    neighbours: [1, 9],
  },
  {
    name: 'Silver Jubilee',
    picture: 'scene-lamps',
    tags: ['reunion'],
    description: 'Twenty-five years, one evening.',
    members: { vikram: founder, lakshmi: member },
    closedDaysAgo: 2,
  },
];

/**
 * Closed means private here, not deleted; the deleted zone, Silver Jubilee, stands in the public
 * list. Mind `member_limit` when adding people: Harbour Crew names three members and adds
 * neighbours 11 to 13, which makes six and meets its limit of 6 exactly. Rooftop Dinner has eight
 * of ten.
 */
const closed: Omit<DemoZone, 'zone_type'>[] = [
  {
    name: 'Design Circle',
    picture: 'scene-art',
    cover: 'school-plan',
    tags: [
      'design',
      'writing',
      'architecture',
      'typography',
      'illustration',
      'accessibility',
      'books',
      'theatre',
      'photography',
      'bengaluru',
    ],
    newTags: ['letterpress', 'pottery'],
    description:
      'Honest critique among friends. What is shown here stays here.\n\nBring something unfinished, ask one question and listen for ten minutes. Then it is somebody else’s turn. There is tea, and nobody wins.',
    members: {
      asha: both,
      fatima: leader,
      kavya: leader,
      rahul: leader,
      esther: leader,
      meera: member,
      ben: member,
    },
    neighbours: [1, 17],
    followers: {
      fatima: ['asha', 'meera', 'ben'],
      kavya: neighbours(1, 14),
      asha: ['meera', 'ben', ...neighbours(3, 8)],
    },
    expiresInDays: 190,
    columns: {
      content_sharable: 0,
      invite_code: 'merrow',
      master_invite_attachment: '/demo/scene-art.svg',
    },
  },
  {
    name: 'Reading Room',
    picture: 'scene-books',
    tags: ['books', 'writing'],
    description: 'One book a month.',
    members: { noor: founder, lakshmi: leader, asha: member, chitra: member },
    neighbours: [90, 97],
  },
  {
    name: 'Darkroom Club',
    picture: 'scene-class',
    tags: ['reunion', 'nostalgia'],
    description: 'Our old photo club. Where is everybody now, and who still has the keys?',
    members: { tara: founder, asha: leader, vikram: leader, gurpreet: member },
    neighbours: [21, 84],
    followers: { asha: neighbours(30, 41), tara: ['asha'] },
    muted: ['asha'],
    expiresInDays: 330,
    columns: { member_limit: 100 },
  },
  {
    name: 'Rooftop Dinner',
    picture: 'scene-food',
    cover: 'scene-lamps',
    tags: ['food'],
    description: 'Ten chairs, one ladder, and whatever everybody brings.',
    members: {
      asha: founder,
      ravi: leader,
      meera: member,
      fatima: member,
      gurpreet: member,
      noor: member,
      tara: member,
      kavya: member,
    },
    expiresInDays: 1,
    columns: { member_limit: 10 },
  },
  {
    name: 'Flat Hunt',
    picture: 'scene-city',
    tags: ['bengaluru', 'realestate'],
    description: 'Two bedrooms, one window with a tree. Until we have found it.',
    members: { kavya: both, asha: member, meera: member },
    expiresInDays: -6,
  },
  {
    name: 'रविवार की रसोई',
    picture: 'scene-market',
    tags: ['food', 'grandparents'],
    description: 'दादी-नानी की रेसिपी, जैसी सुनी वैसी लिखी।',
    members: { noor: founder, asha: member, lakshmi: member, vikram: member },
    neighbours: [101, 106],
  },
  { name: 'Blank Page', description: 'Something will begin here.', members: { asha: founder } },
  {
    name: 'Harbour Crew',
    picture: 'scene-sea',
    tags: ['harbours', 'shipping'],
    description: 'Tide tables, cranes and who is on call.',
    members: { imran: both, ben: member, zoya: member },
    neighbours: [11, 13],
    expiresInDays: 90,
    columns: { member_limit: 6 },
  },
];

/** The directory shows open zones in this order. Private ones come by the same rule, to their members alone. */
export const zones: DemoZone[] = [
  ...open.map((zone): DemoZone => ({ ...zone, zone_type: 'PUBLIC' })),
  ...closed.map((zone): DemoZone => ({ ...zone, zone_type: 'PRIVATE' })),
];
