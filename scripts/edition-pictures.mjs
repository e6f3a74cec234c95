// Draws the pictures of every edition from its accent: logo, sign-in background, app icon and tab icon.
// Run it after adding an edition or changing an accent: `npx node scripts/edition-pictures.mjs vosk`, or `all`
// The words of the logos are set in Noto Sans.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { findBrowser } from './browser.mjs';
import { editions, main, readArguments, root } from './workspace.mjs';

const pictures = join(root, 'src/assets/editions');

/** The edition's initial, drawn with one pen on an index card. Until it has one, two lines of writing stand there. */
const letters = {
  Merrow: 'M8.5 21.500v-6.200a3.250 3.250 0 0 1 6.500 0v6.200m0-6.200a3.250 3.250 0 0 1 6.500 0v6.200',
  tessaloCorp: 'M13 9.500v8.500a3.500 3.500 0 0 0 3.500 3.500h1.500M9.500 13.500h8.500',
  Vosk: 'm10 12.500 5 9 5-9',
  Kelmo: 'M11 9v12.500M19 13l-8 5M14.500 16l5 5.500',
  Rovanta: 'M12 12.500v9M12 16.500a4 4 0 0 1 4-4h2.500',
  Pell: 'M11 12.500v11.500M11 16.500a4.250 4.250 0 1 0 8.500 0a4.250 4.250 0 1 0-8.500 0',
};

/** Vosk is known by its mark alone, Kelmo by its word alone. */
const word = edition => ({ tessaloCorp: 'tessalo', Vosk: '' })[edition] ?? edition.toLowerCase();

/**
 * Drawn on a grid 30 wide and 28 high, on which the letters are placed too. The left part stands 4
 * units higher and forms the tab.
 */
const card =
  'M1 7a6 6 0 0 1 6-6h7.500a4 4 0 0 1 3.400 1.900L19.300 5H23a6 6 0 0 1 6 6v10a6 6 0 0 1-6 6H7a6 6 0 0 1-6-6Z';

/**
 * With only a height given, the width follows from the viewBox: 28 high is 30 wide. `size` takes
 * any attributes; the tab icon passes the namespace there instead, which an SVG needs as a file of
 * its own.
 */
function mark(edition, fill, pen, size = 'height="28"') {
  return `<svg ${size} viewBox="0 0 30 28"><path d="${card}" fill="${fill}"/><path d="${letters[edition] ?? 'M8 13.500h14M8 19.500h9'}"
    fill="none" stroke="${pen}" stroke-width="2.7" stroke-linecap="round" stroke-linejoin="round"/></svg>`;
}

/**
 * Without a mark the word itself takes the fill colour, otherwise the ink. The inline box is only
 * as wide as its content, so the picture ends where the logo does.
 */
function logo(edition, fill, pen, ink) {
  const sign = edition === 'Kelmo' ? '' : mark(edition, fill, pen);
  return `<div id="picture" style="display:inline-flex;align-items:center;gap:8px;color:${sign ? ink : fill};
    font:700 20px/28px 'Noto Sans',sans-serif;letter-spacing:-.3px">${sign}${word(edition)}</div>`;
}

/**
 * The pen has the colour of the background, so the initial looks cut out of the white card.
 */
function icon(edition, accent) {
  return `<div id="picture" style="display:grid;place-items:center;width:1024px;height:1024px;background:${accent}">
    ${mark(edition, '#fff', accent, 'width="640"')}</div>`;
}

/** The card in white with its initial cut out: phones colour it as they like. */
function pushIcon(edition) {
  // In the mask white shows and black hides, so the initial becomes transparent. The viewBox
  // starts at -1 to centre the card, 28 high, in a square of 30.
  return `<svg id="picture" width="24" height="24" viewBox="0 -1 30 30">
    <mask id="initial"><path d="${card}" fill="#fff"/><path d="${letters[edition] ?? 'M8 13.500h14M8 19.500h9'}"
      fill="none" stroke="#000" stroke-width="3" stroke-linecap="round" stroke-linejoin="round"/></mask>
    <path d="${card}" fill="#fff" mask="url(#initial)"/></svg>`;
}

/** The community's index box: four cards behind each other, filed under their tabs. */
function signIn(accent) {
  const { hue, saturation } = tone(accent);
  // Keeps the accent's hue and scales its saturation: at 50 %, a strength of 0.54 gives 27 %.
  const shade = (strength, lightness) => `hsl(${hue} ${saturation * strength}% ${lightness}%)`;
  // From back to front, as later shapes cover earlier ones. Each card starts 48 lower, is 20 wider
  // and is darker than the one behind it.
  const cards = [
    { tab: 220, edge: 44, top: 180, fill: shade(0.54, 51), sign: 'M7 1 5 15M13 1l-2 14M2 5.500h14M1 10.500h14' },
    {
      tab: 58,
      edge: 34,
      top: 228,
      fill: shade(0.65, 42),
      sign: 'm8.500 1.500 2.200 4.700 5 .600-3.700 3.500 1 5-4.500-2.500L4 15.300l1-5L1.300 6.800l5-.600Z',
    },
    { tab: 158, edge: 24, top: 276, fill: shade(0.77, 34), sign: 'M3 15V8M8.500 15V2M14 15v-5' },
    { tab: 280, edge: 14, top: 324, fill: shade(0.82, 26), sign: 'M2 3h13v9H8l-3.500 3v-3H2Z' },
  ];
  // The tab reaches 34 below the card's upper edge, so no gap shows between them, and the last
  // path rounds the two inner corners. The height of 900 pushes the lower corners out of the
  // picture.
  const drawn = cards.map(
    ({ tab, edge, top, fill, sign }) => `
    <g fill="${fill}">
      <rect x="${tab}" y="${top}" width="72" height="60" rx="13"/>
      <rect x="${edge}" y="${top + 26}" width="${390 - 2 * edge}" height="900" rx="24"/>
      <path d="M${tab + 71} ${top + 17}q1 9 11 9.500h-12ZM${tab + 1} ${top + 17}q-1 9-11 9.500h12Z"/>
    </g>
    <path d="${sign}" transform="translate(${tab + 29} ${top + 6}) scale(.9)" fill="none" stroke="#fff" stroke-opacity=".8"
      stroke-width="1.9" stroke-linecap="round" stroke-linejoin="round"/>`,
  );
  return `<div id="picture" style="width:390px;height:844px;background:linear-gradient(${shade(0.84, 27)},${shade(0.88, 33)})">
    <svg width="390" height="844">${drawn.join('')}</svg></div>`;
}

/**
 * Turns `#rrggbb` into hue and saturation as `hsl()` takes them. `#336699` has blue as its largest
 * part and a range of 0.4, so the turn is 4 - 0.5 = 3.5, the hue 210 and the saturation 50. The
 * colour must not be grey, as the range would be 0. Adding 360 lifts the negative hues of reds
 * that lean to blue.
 */
function tone(colour) {
  const [red, green, blue] = [1, 3, 5].map(start => parseInt(colour.slice(start, start + 2), 16) / 255);
  const most = Math.max(red, green, blue);
  const range = most - Math.min(red, green, blue);
  const turn =
    most === red ? (green - blue) / range : most === green ? 2 + (blue - red) / range : 4 + (red - green) / range;
  return { hue: (turn * 60 + 360) % 360, saturation: (100 * range) / (1 - Math.abs(2 * most - range - 1)) };
}

main(async () => {
  const { edition: named } = readArguments(process.argv.slice(2), ['all', ...editions]);
  const browser = await chromium.launch({ executablePath: await findBrowser() });
  // Photographs only the element with the id `picture`, so the HTML passed in must contain one.
  // The scale multiplies its pixels: the sign-in background of 390 x 844 becomes 780 x 1688.
  const draw = async (html, path, scale, options) => {
    const page = await browser.newPage({ viewport: { width: 1024, height: 1024 }, deviceScaleFactor: scale });
    await page.setContent(`<style>body{margin:0}svg{display:block}</style>${html}`);
    await page.locator('#picture').screenshot({ path, omitBackground: true, ...options });
    await page.close();
  };

  for (const edition of named === 'all' ? editions : [named]) {
    const {
      AppConfig: { appName, accent },
    } = await import(`../src/editions/${edition}.edition.ts`);
    // Folder and letters go by `appName`, not by the name of the edition's file.
    const folder = join(pictures, appName);
    mkdirSync(folder, { recursive: true });
    await draw(logo(appName, accent.light, '#fff', '#12272d'), join(folder, 'header-logo.png'), 3);
    await draw(logo(appName, accent.dark, '#0b1417', '#e8f0f2'), join(folder, 'header-logo-dark.png'), 3);
    // The colours turned round: a white card and word, with the initial in the accent.
    await draw(logo(appName, '#fff', accent.light, '#fff'), join(folder, 'logo-white.png'), 4);
    await draw(icon(appName, accent.light), join(folder, 'icon.png'), 1);
    await draw(pushIcon(appName), join(folder, 'push-icon.png'), 4);
    // Written as text instead of photographed, so it stays sharp at any size.
    writeFileSync(
      join(folder, 'tab-icon.svg'),
      mark(appName, accent.light, '#fff', 'xmlns="http://www.w3.org/2000/svg"'),
    );
    await draw(signIn(accent.light), join(folder, 'login_bg.jpeg'), 2, { type: 'jpeg', quality: 72 });
  }
  await browser.close();
});
