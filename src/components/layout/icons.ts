/** Icons drawn for the app in the manner of Ionicons, which has none for these. */

const icon = (drawing: string) =>
  `data:image/svg+xml;utf8,<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 512 512' class='ionicon'>${drawing}</svg>`;

const line = `stroke-linecap='round' stroke-linejoin='round' class='ionicon-fill-none ionicon-stroke-width'`;
const hash = 'M216 160l-32 192M328 160l-32 192M168 216h192M152 296h192';
const lens = `<circle cx='360' cy='352' r='64' ${line}/><path d='m408 400 56 56' ${line}/>`;

export const tagBox = icon(`<rect x='64' y='64' width='384' height='384' rx='80' ${line}/><path d='${hash}' ${line}/>`);

// The mark is cut out in the colour of the ground: a mask would need a name that no other icon on the page has.
export const tagBoxFilled = icon(
  `<rect x='48' y='48' width='416' height='416' rx='96' stroke='none'/><path d='${hash}' style='stroke:var(--card)' ${line}/>`,
);

export const peopleSearch = icon(
  `<circle cx='208' cy='144' r='88' ${line}/>` +
    `<path d='M248 300a260 260 0 0 0-40-4c-92 0-152 56-168 136-3 14 7 32 24 32h176' ${line}/>${lens}`,
);

export const peopleSearchFilled = icon(
  `<circle cx='208' cy='144' r='104' stroke='none'/>` +
    `<path d='M208 280c23 0 45 3 64 9a112 112 0 0 0 8 191H64c-27 0-44-26-40-50 17-91 86-150 184-150Z' stroke='none'/>${lens}`,
);

export const toTheTop = icon(`<path d='M128 112h256M128 336l128-128 128 128' ${line}/>`);
