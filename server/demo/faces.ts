/*
 * Draws a portrait as SVG text from nothing but a neighbour's number. The lists of colours and
 * hair shapes are indexed by that number at different paces, so the features change out of step
 * with each other. The year of birth and the name, looked up among the neighbours, decide on grey
 * hair, bald heads and turbans. The same number gives the same picture, so no picture has to be
 * stored.
 */
import { neighbours, yearOfBirth } from './neighbours.ts';

/**
 * Seven grounds and eight coats have no common divisor, so a pair of them returns only after 56
 * neighbours. By then the skin has moved on by 28 steps, which is 3 places in its list of five.
 * Changing the length of a list can therefore make two neighbours look the same.
 */
const grounds = ['#E6E0B8', '#D6DAE8', '#F2C9A5', '#CDE0D6', '#E9D2D8', '#F3E0B0', '#DAD5EA'];
const coats = ['#0F6B7C', '#C8553D', '#2F6B4F', '#E0A63A', '#5A4B87', '#1F3F66', '#8C3B4A', '#4C5A3E'];
const skins = ['#6E4128', '#A4683F', '#C08A62', '#8A5634', '#B67B52'];
const hairs = ['#120D0B', '#3B261B', '#1F1714', '#4A2A1B'];
const grey = ['#B9B4AE', '#8D8C8C'];
const turbans = ['#2E5A88', '#8C3B4A', '#2F6B4F'];

const path = (d: string, fill: string) => `<path d="${d}" fill="${fill}"/>`;
const circles = (fill: string, ...all: [x: number, y: number, r: number][]) =>
  all.map(([x, y, r]) => `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"/>`).join('');

/** What hangs behind the face, and what lies on it. */
type Hair = (colour: string) => [behind: string, before: string];

const ofWomen: Hair[] = [
  // Long
  colour => [
    path('M27 50C25 24 38 17 50 17s25 7 23 33c-1 14 2 23 4 30H23c2-7 5-16 4-30Z', colour),
    path('M31 46c0-18 9-23 19-23s19 5 19 23c-5-4-8-9-10-15-6 7-16 11-28 15Z', colour),
  ],
  // A bun
  colour => [
    circles(colour, [50, 15, 9]) + path('M28 48c-2-22 9-29 22-29s24 7 22 29c0 7-3 10-5 12H33c-2-2-5-5-5-12Z', colour),
    path('M31 45c0-16 9-22 19-22s19 6 19 22c-4-8-10-13-19-13s-15 5-19 13Z', colour),
  ],
  // To the chin
  colour => [
    path('M26 62C22 28 36 17 50 17s28 11 24 45c-3 5-9 5-12 2H38c-3 3-9 3-12-2Z', colour),
    path('M30 44c1-16 10-21 20-21s19 5 20 21c-7-8-15-10-24-10-7 0-12 4-16 10Z', colour),
  ],
  // Curls
  colour => [
    circles(
      colour,
      [31, 34, 11],
      [42, 24, 12],
      [56, 23, 12],
      [68, 33, 11],
      [72, 48, 10],
      [28, 48, 10],
      [27, 60, 8],
      [73, 60, 8],
    ),
    path('M31 43c2-13 9-18 19-18s17 5 19 18c-6-7-12-9-19-9s-13 2-19 9Z', colour),
  ],
  // A plait
  colour => [
    path('M28 50C26 24 38 17 50 17s24 7 22 33c0 6-1 9-3 12H31c-2-3-3-6-3-12Z', colour),
    path('M50 23c-11 1-19 7-19 24 6-3 13-10 19-22 6 12 13 19 19 22 0-17-8-23-19-24Z', colour) +
      path('M69 56c6 8 7 18 2 32-5-4-8-22-2-32Z', colour) +
      circles('#E7B04A', [71, 86, 2.6]),
  ],
];
/**
 * Nothing hangs behind these heads, so the first part stays empty.
 */
const ofMen: Hair[] = [
  colour => ['', path('M30 45c-3-19 8-26 20-26s24 6 20 26c-2-6-4-9-6-11-9 2-19 1-27-2-3 3-5 7-7 13Z', colour)],
  colour => ['', path('M30 46c-4-20 7-28 22-28 13 0 22 8 18 28-2-7-4-10-7-13-10 1-18-1-23-5-2 6-6 10-10 18Z', colour)],
  colour => [
    '',
    path(
      'M29 46c-5-13 1-27 13-28 5-5 15-4 19 1 10 2 14 14 10 27-2-7-5-11-8-12-4 3-8 3-12 0-4 3-9 3-12 0-4 2-7 5-10 12Z',
      colour,
    ),
  ],
];
const bald: Hair = colour => [
  '',
  path('M30 50c-2-6-1-12 1-16 0 6 1 10 2 13Zm40 0c2-6 1-12-1-16 0 6-1 10-2 13Z', colour),
];
/**
 * The colour is that of the cloth, not of the hair; the white shape on top is a faint fold.
 */
const turban: Hair = colour => [
  '',
  path('M27 41c-2-19 10-28 23-28s25 9 23 28c-7-6-15-8-23-8s-16 2-23 8Z', colour) +
    '<path d="M30 38c8-9 24-13 38-20-4-4-11-6-18-6-13 0-23 9-20 26Z" fill="#fff" opacity=".16"/>',
];

const beard = 'M32 50c1 16 8 24 18 24s17-8 18-24c-3 5-7 7-10 7-3-2-5-3-8-3s-5 1-8 3c-3 0-7-2-10-7Z';
const glasses =
  '<g fill="none" stroke="#2b2b2e" stroke-width="1.5"><circle cx="43" cy="48" r="5.6"/><circle cx="57" cy="48" r="5.6"/><path d="M48.6 47h2.8"/></g>';

/** The picture of neighbour `n`: no two are alike, and nobody over sixty looks thirty. */
export function facePicture(n: number): string {
  // A larger step lets a feature change more slowly: with step 4, neighbours 0 to 3 share an
  // index. The remainder starts the list again at its end.
  const pick = <T>(from: T[], step: number) => from[Math.floor(n / step) % from.length];
  const isMan = n % 2 === 1;
  const isOld = yearOfBirth(n) < 1972;
  const isSikh = neighbours[n].name.endsWith(' Singh');
  const skin = pick(skins, 2);
  const hair = isOld ? pick(grey, 2) : pick(hairs, 3);
  const isBearded = isSikh || (isMan && n % 3 === 0);
  // The turban goes before every other choice. Neighbour 9, Jaspal Singh, gets turban colour 0,
  // from 9 / 3 = 3 and 3 % 3, while his beard takes hair colour 3.
  const style = isSikh ? turban : isMan ? (isOld && n % 4 === 1 ? bald : pick(ofMen, 4)) : pick(ofWomen, 4);
  const [behind, before] = style(isSikh ? pick(turbans, 3) : hair);
  const mouth = isBearded ? '#E8B9A0' : '#5b2a1c';
  // SVG paints in the order written: hair behind, shoulders, neck, face, beard, then the hair that
  // lies on the face. The mouth comes last, or the beard would cover it.
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" width="400" height="400"><rect width="100" height="100" fill="${pick(grounds, 1)}"/>`,
    behind,
    path('M12 104c2-20 16-27 38-27s36 7 38 27Z', pick(coats, 1)),
    path('M42 62h16v16c0 5-4 8-8 8s-8-3-8-8Z', skin),
    '<path d="M42 68c4 4 12 4 16 0v5c-4 5-12 5-16 0Z" opacity=".14"/>',
    `<ellipse cx="50" cy="48" rx="18.5" ry="22" fill="${skin}"/>`,
    isBearded ? path(beard, hair) : '',
    before,
    circles('#1b1412', [43, 48, 1.9], [57, 48, 1.9]),
    n % 7 === 2 || (isOld && n % 3 === 1) ? glasses : '',
    !isMan && n % 6 === 0 ? circles('#E7B04A', [31.5, 56, 2], [68.5, 56, 2]) : '',
    `<path d="M44.5 59c3 3.2 8 3.2 11 0" fill="none" stroke="${mouth}" stroke-width="1.8" stroke-linecap="round"/></svg>`,
  ].join('');
}
