/**
 * Builds the touch gesture pictures as SVG strings when the module loads. A shared hand outline or
 * a pair of fingertips is placed on a canvas of 280 by 200 units, together with arrows or a block.
 */
const HAND =
  'M36 76V17a10 10 0 0 1 20 0v36a10 10 0 0 1 19 2v4a10 10 0 0 1 18 3v5a9 9 0 0 1 17 4v23c0 24-14 40-38 40h-9c-14 0-23-6-31-18L12 88c-7-11 6-21 15-12l9 9Z';
/**
 * Uses the coordinates of HAND, so both must change together.
 */
const KNUCKLES = 'M56 53v15M75 59v12M93 67v9';

/** At this point is the fingertip. */
const hand = (x: number, y: number) => `
<g transform="translate(${x - 46} ${y - 14})">
  <g class="gesture-hand">
    <circle class="gesture-touch" cx="46" cy="14" r="20"/><path d="${HAND}"/><path class="gesture-line" d="${KNUCKLES}"/>
  </g>
</g>`;

const drawing = (name: string, content: string) => `
<svg class="controls-gesture is-${name}" viewBox="0 0 280 200" aria-hidden="true">${content}</svg>`;

/** A hand touches a place between two arrows. */
export const MOVE_GESTURE = drawing(
  'move',
  `<path class="gesture-arrow" d="M62 38 30 70l32 32M30 70h54M218 38l32 32-32 32M250 70h-54"/>${hand(140, 70)}`,
);

/**
 * The arrow points down beside the hand, whose fingertip is at 98, 28.
 */
export const DROP_GESTURE = drawing(
  'drop',
  `<path class="gesture-arrow" d="M220 30v124M188 124l32 32 32-32"/>${hand(98, 28)}`,
);

/**
 * The finger turns about its lower end at y 200, and its open outline ends at 210, outside the
 * view box.
 */
const fingertip = (x: number, turn: number) => `
<g transform="rotate(${turn} ${x} 200)">
  <circle class="gesture-touch" cx="${x}" cy="72" r="24"/>
  <path d="M${x - 25} 210V82a25 25 0 0 1 50 0v128"/>
  <rect class="gesture-nail" x="${x - 14}" y="66" width="28" height="34" rx="13"/>
  <path class="gesture-line" d="M${x - 11} 144q11 6 22 0"/>
</g>`;

/**
 * Turning by -5 and 5 degrees spreads the tips to about x 95 and 185.
 */
export const PAUSE_GESTURE = drawing(
  'pause',
  `<g class="gesture-hand">${fingertip(106, -5)}${fingertip(174, 5)}</g>`,
);

/** A hand touches a block that can be used. */
export const ITEM_GESTURE = drawing(
  'item',
  `<g class="gesture-item"><rect x="82" y="14" width="100" height="100" rx="20"/><path d="m132 34 9 20 22 3-16 15 4 22-19-11-19 11 4-22-16-15 22-3Z"/></g>${hand(150, 80)}`,
);
