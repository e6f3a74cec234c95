/**
 * Draws the masks as SVG text, computed from a number alone. Small helpers return fragments of
 * markup, each face joins them into one string for a given colour scheme, and maskPicture sets the
 * result on a coloured square. All coordinates lie on a field of 100 by 100 whose middle line is x
 * = 50. The count is the 12 faces times the 7 schemes, so it has to change along with either list.
 */
export const maskCount = 84;

/**
 * The ground is used only for the square behind the face; the faces draw with the other three.
 */
interface Colours {
  ground: string;
  coat: string;
  light: string;
  dark: string;
}

/**
 * The same in every scheme, for eyes, noses and any line that names no colour.
 */
const ink = '#1E1A1D';

/**
 * The position in this list is part of a mask's number: the first scheme serves 1 to 12, the
 * second 13 to 24, the last 73 to 84. Reordering gives existing numbers other colours.
 */
const colours: Colours[] = [
  { ground: '#F4DFA8', coat: '#C8553D', light: '#F7EBDD', dark: '#8E3524' },
  { ground: '#BFD9DC', coat: '#2E5A88', light: '#E6EEF4', dark: '#1D3B5C' },
  { ground: '#F2C9A5', coat: '#2F6B4F', light: '#E7F0DC', dark: '#1E4734' },
  { ground: '#CFCBE8', coat: '#E7B04A', light: '#FFF4DB', dark: '#B27C1E' },
  { ground: '#D7DFC4', coat: '#9C4A5B', light: '#F6E3E4', dark: '#6E2F3E' },
  { ground: '#E9C6CF', coat: '#5B4B8A', light: '#EAE6F5', dark: '#3C3163' },
  { ground: '#C9D8EE', coat: '#6F7F5A', light: '#F0F2E2', dark: '#4B573B' },
];

/**
 * Both values go into the markup as they are, so they must not contain double quotes.
 */
const path = (d: string, fill: string) => `<path d="${d}" fill="${fill}"/>`;
/**
 * x and y are the centre, rx and ry half the width and height.
 */
const oval = (x: number, y: number, rx: number, ry: number, fill: string) =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}"/>`;
/** The same on both sides of the face. */
const pair = (shape: string) => `${shape}<g transform="matrix(-1 0 0 1 100 0)">${shape}</g>`;
/**
 * Without the fill of none, SVG would fill the curve with black.
 */
const line = (d: string, colour = ink, width = 2) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round"/>`;

/**
 * Only the left eye is given; pair mirrors it, so x = 39 also yields an eye at 61. The white glint
 * comes second in order to lie on top of the ink.
 */
const eyes = (y = 52, x = 39) => pair(oval(x, y, 3.6, 4.2, ink) + oval(x + 1.2, y - 1.4, 1.1, 1.1, '#fff'));
/**
 * Two arcs of width 7 that meet in the middle, from 43 to 50 and from 50 to 57; y is the height of
 * their ends.
 */
const smile = (y = 70) => line(`M43 ${y}c1 4 6 4 7 0c1 4 6 4 7 0`);
/**
 * A triangle pointing down: for y = 65 its upper edge lies at 62 and its tip at 67.
 */
const nose = (y = 65) => path(`M46 ${y - 3}h8l-4 5z`, ink);

/**
 * SVG paints in the order of the text, so what lies behind comes first: ears, mane or antlers
 * before the head, the head before eyes and mouth. The lion's mane is one oval turned twelve times
 * by 30 degrees. The order of the faces is also part of a mask's number, so inserting one changes
 * the pictures of those after it.
 */
const faces: ((c: Colours) => string)[] = [
  // Cat
  c =>
    pair(path('M24 50L22 16L46 33z', c.coat) + path('M28 40L27 24L39 33z', c.light)) +
    oval(50, 57, 30, 27, c.coat) +
    oval(50, 69, 13, 10, c.light) +
    eyes() +
    nose() +
    smile() +
    pair(line('M24 64l-12 -3M24 69l-12 2', c.dark, 1.6)),
  // Bear
  c =>
    pair(oval(27, 31, 12, 12, c.coat) + oval(27, 31, 6, 6, c.dark)) +
    oval(50, 56, 31, 29, c.coat) +
    oval(50, 68, 15, 12, c.light) +
    eyes() +
    oval(50, 63, 5, 3.6, ink) +
    smile(69),
  // Rabbit
  c =>
    pair(oval(37, 26, 8, 22, c.coat) + oval(37, 27, 4, 16, c.light)) +
    oval(50, 62, 27, 25, c.coat) +
    oval(50, 73, 12, 9, c.light) +
    eyes(58) +
    nose(69) +
    path('M46 77h8v7h-8z', '#fff') +
    smile(74),
  // Owl
  c =>
    pair(path('M20 48L20 20L44 30z', c.dark)) +
    oval(50, 56, 31, 31, c.coat) +
    pair(oval(37, 51, 13, 13, c.light)) +
    pair(oval(38, 51, 6.5, 6.5, ink) + oval(40, 49, 2, 2, '#fff')) +
    path('M45 58h10l-5 11z', '#E39A2D') +
    line('M38 76l4 3l4 -3l4 3l4 -3l4 3l4 -3', c.dark),
  // Fox
  c =>
    pair(path('M20 52L17 14L46 32z', c.coat) + path('M23 36L21 20L34 28z', ink)) +
    path('M16 50C24 26 76 26 84 50C78 72 62 86 50 88C38 86 22 72 16 50z', c.coat) +
    pair(path('M16 50C24 54 40 60 48 87C36 84 22 70 16 50z', c.light)) +
    eyes(54, 37) +
    oval(50, 83, 5, 4, ink),
  // Panda
  c =>
    pair(oval(26, 32, 11, 11, c.dark)) +
    oval(50, 57, 32, 29, '#FBF8F1') +
    pair(`<g transform="rotate(24 37 53)">${oval(37, 53, 8, 11, c.dark)}</g>`) +
    pair(oval(39, 53, 3.4, 3.8, '#fff') + oval(39.6, 53, 2, 2.4, ink)) +
    oval(50, 66, 4.6, 3.2, ink) +
    smile(70),
  // Frog
  c =>
    pair(oval(32, 34, 13, 13, c.coat)) +
    path('M16 60C16 38 84 38 84 60S68 88 50 88S16 82 16 60z', c.coat) +
    pair(oval(32, 33, 8, 8, '#fff') + oval(33, 33, 4, 4.6, ink)) +
    line('M28 65c10 13 34 13 44 0', c.dark, 3) +
    pair(oval(27, 62, 5, 3, c.light)) +
    pair(oval(46, 55, 1.3, 1, c.dark)),
  // Penguin
  c =>
    oval(50, 55, 32, 34, c.dark) +
    path('M50 42C40 28 24 38 26 56C28 76 40 84 50 84S72 76 74 56C76 38 60 28 50 42z', c.light) +
    eyes(54, 39) +
    path('M41 61C47 56 53 56 59 61C55 69 45 69 41 61z', '#E39A2D') +
    pair(oval(32, 64, 4, 2.6, c.coat)),
  // Lion
  c =>
    Array.from(
      { length: 12 },
      (_, n) => `<g transform="rotate(${30 * n} 50 55)">${oval(50, 23, 10, 14, c.dark)}</g>`,
    ).join('') +
    oval(50, 56, 26, 25, c.coat) +
    oval(50, 68, 12, 9, c.light) +
    eyes(53, 40) +
    nose(65) +
    smile(69),
  // Elephant
  c =>
    pair(oval(20, 48, 17, 21, c.coat) + oval(21, 49, 10, 14, c.light)) +
    oval(50, 50, 25, 26, c.coat) +
    eyes(47, 40) +
    path('M41 56h18c1 14 -2 24 2 32c-8 4 -15 1 -17 -8c-1 -6 -2 -14 -3 -24z', c.coat) +
    line('M44 66h12M45 73h11M46 80h11', c.dark, 1.6) +
    pair(path('M37 67l-5 12l9 -9z', '#fff')),
  // Koala
  c =>
    pair(oval(22, 40, 15, 15, c.coat) + oval(23, 41, 8, 8, c.light)) +
    oval(50, 57, 28, 28, c.coat) +
    eyes(54, 37) +
    oval(50, 63, 7, 10, ink) +
    line('M43 78c4 3 10 3 14 0') +
    pair(oval(33, 68, 4.5, 3, c.light)),
  // Deer
  c =>
    pair(line('M36 34C32 22 28 20 22 8M30 21l-14 -3M27 16l6 -9', c.dark, 4) + path('M26 46L8 40L27 34z', c.coat)) +
    path('M24 44C28 28 72 28 76 44C76 62 64 88 50 88S24 62 24 44z', c.coat) +
    oval(50, 76, 12, 11, c.light) +
    eyes(53, 38) +
    oval(50, 71, 5.5, 4, ink) +
    line('M45 80c3 2 7 2 10 0') +
    pair(oval(44, 40, 1.8, 1.8, c.light) + oval(38, 43, 1.4, 1.4, c.light)),
];

/** The picture of mask `number`, from 1 to 84: every face in every colour. */
export function maskPicture(number: number): string {
  // Numbers start at 1, the lists at 0. For 30, 29 % 12 is 5, the panda, and 29 / 12 rounded down
  // is 2, the third scheme.
  const face = faces[(number - 1) % faces.length];
  // Outside 1 to 84 there is no scheme, and reading its ground below throws: 85 would ask for
  // index 7.
  const scheme = colours[Math.floor((number - 1) / faces.length)];
  // The square comes first so that the face is painted over it.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" width="400" height="400"><rect width="100" height="100" fill="${scheme.ground}"/>${face(scheme)}</svg>`;
}
