/** The 27 tiles, in 15 x 15. The symbols are the same in every world; the slab under them is the world's. */
import {
  BLUE,
  BONE,
  CELL,
  CLAY,
  GOLD,
  GREEN,
  GREY,
  ICE,
  ORANGE,
  PINK,
  RED,
  SAND,
  SLATE,
  TEAL,
  TILE,
  TILE_KINDS,
  VIOLET,
} from '../../dos/game/art-layout';
import { type Bitmap, createBitmap, noise } from './bitmap';
import { drawReliefs, oval, type Relief } from './relief';

/**
 * By world, like STONEWORK, but the second is SLATE although the walls there are VIOLET.
 */
const SLAB_RAMPS = [SAND, SLATE, ICE, CLAY];
/**
 * The centre is 7.5 for a tile of 15, the middle of pixel 7, so an oval around it comes out the
 * same on both sides.
 */
const C = TILE / 2;

/**
 * A raised shape, which drawRelief also gives a dark edge because it is rounded. What is passed in
 * more wins over the values here. The rounding in this file stays at 3 or less, and at a scale of
 * 1 that keeps drawRelief from dithering.
 */
const gem = (ramp: number, d: string, more: Partial<Relief> = {}): Relief => ({
  d,
  ramp,
  shade: 10,
  round: 2,
  ...more,
});
/**
 * A flat detail such as a glint or a pupil. Without rounding it gets neither slope nor edge, so
 * its pixels have exactly this shade. It has to come after the gem it lies on, which would
 * otherwise cover it.
 */
const mark = (ramp: number, shade: number, d: string): Relief => ({ d, ramp, shade });

/** These stand on a slab. */
const SYMBOLS: Record<number, Relief[] | undefined> = {
  1: [gem(RED, oval(C, C, 5.4), { shade: 9, round: 3 }), mark(RED, 15, 'M5 4h2v1h-1v1h-1z')],
  2: [gem(BLUE, 'M7.5 1L14 7.5L7.5 14L1 7.5Z', { round: 3 })],
  3: [gem(GREEN, 'M7.5 1.2L13.8 13H1.2Z')],
  4: [gem(GOLD, 'M7.5 .6L9.6 5H14.4L10.8 8.6L12.4 14L7.5 10.8L2.6 14L4.2 8.6L.6 5H5.4Z', { shade: 11 })],
  5: [gem(PINK, 'M7.5 13.6C-2 6.5 3 -1.4 7.5 4.4C12 -1.4 17 6.5 7.5 13.6Z')],
  6: [gem(TEAL, 'M6 2h3v4h4v3h-4v4h-3v-4h-4v-3h4z', { round: 1 })],
  7: [gem(GREY, 'M10 2A5.7 5.7 0 1 0 13.2 10A4.6 4.6 0 0 1 10 2Z', { shade: 13 })],
  8: [gem(VIOLET, 'M3 3h9v9h-9z'), mark(VIOLET, 5, 'M6 6h3v3h-3z')],
  10: [gem(ORANGE, oval(C, C, 5.5) + oval(C, C, 2.4), { round: 1 })],
  11: [gem(ICE, 'M7.5 .6C9 4 12 6.5 12 9A4.5 4.3 0 0 1 3 9C3 6.5 6 4 7.5 .6Z', { shade: 11 })],
  12: [gem(GREEN, 'M7 1.6H12.5L9 6H12.8L4 14.4L6 9H2.4Z', { shade: 13, round: 1 })],
  14: [gem(GOLD, 'M2 2.5L5 7L7.5 1.5L10 7L13 2.5V12H2Z', { shade: 9 }), mark(RED, 9, 'M3 9h9v1h-9z')],
  15: [
    gem(BONE, 'M6 8h3v5h-3z', { shade: 13, round: 1 }),
    gem(RED, 'M1.6 8C1.6 0 13.4 0 13.4 8Z'),
    mark(BONE, 15, 'M4 5h2v2h-2zM8 3h2v2h-2z'),
  ],
  16: [gem(BLUE, 'M2.4 2H12.6L8.5 7.5L12.6 13H2.4L6.5 7.5Z', { shade: 13, round: 1 })],
  17: [
    gem(GREY, 'M.8 7.5Q7.5 -1 14.2 7.5Q7.5 16 .8 7.5Z', { shade: 13 }),
    mark(TEAL, 7, oval(C, C, 2.6)),
    mark(GREY, 1, 'M7 6h1v3h-1z'),
  ],
  18: [gem(ORANGE, 'M3.5 3.5L11.5 11.5M11.5 3.5L3.5 11.5', { stroke: 3, shade: 8, round: 1 })],
  19: [gem(TEAL, 'M7.5 1L13.5 8H10V13H5V8H1.5Z', { shade: 12 })],
  20: [
    gem(PINK, oval(C, 4, 2.4) + oval(C, 11, 2.4) + oval(4, C, 2.4) + oval(11, C, 2.4), {
      shade: 13,
      round: 1,
    }),
    mark(GOLD, 11, 'M6 6h3v3h-3z'),
  ],
  21: [
    gem(VIOLET, 'M2 13V7A5.5 5.2 0 0 1 13 7V13L10.3 11L7.5 13.4L4.7 11Z', { shade: 12 }),
    mark(VIOLET, 1, 'M5 5h1v3h-1zM9 5h1v3h-1z'),
  ],
};

/** These have no slab, so that nobody takes them for symbols. */
const THINGS: Record<number, Relief[] | undefined> = {
  9: [
    gem(BONE, 'M4 14V11C-2 9 1 1 7.5 1S17 9 11 11V14Z', { shade: 12 }),
    mark(GREY, 1, 'M3 5h3v4h-3zM9 5h3v4h-3zM7 9h1v2h-1zM5 12h1v2h-1zM7 12h1v2h-1zM9 12h1v2h-1z'),
    mark(RED, 10, 'M4 6h2v2h-2zM9 6h2v2h-2z'),
  ],
  13: [
    { d: 'M9 5L12 2', ramp: SAND, shade: 12, stroke: 1.6 },
    gem(SLATE, oval(6.5, 9, 5.5), { shade: 7, round: 3 }),
    mark(GREY, 15, 'M4 6h2v1h-1v1h-1z'),
    mark(ORANGE, 10, 'M12 0h1v1h2v2h-1v1h-2v-1h-1v-2h1z'),
    mark(GOLD, 15, 'M12 1h2v2h-2z'),
  ],
  22: [
    gem(RED, 'M1 5h13v9h-13z', { shade: 8 }),
    mark(GOLD, 12, 'M6 5h3v9h-3zM1 8h13v2h-13z'),
    gem(GOLD, 'M7.5 5L3 .4V5ZM7.5 5L12 .4V5Z', { round: 1, shade: 12 }),
  ],
  23: [
    gem(GREY, 'M3 0H11L15 3V12L12 15H2L0 12V3Z', { shade: 7, round: 3, grain: 1 }),
    { d: 'M9 2L7 6L10 9M3 10L6 11', ramp: GREY, shade: 3, stroke: 1 },
  ],
  24: [
    gem(ICE, 'M0 0h15v15h-15z', { shade: 11, texture: (x, y) => 1.5 - (x + y) / 7 }),
    { d: 'M3.5 8.5L8.5 3.5M5.5 10.5L11.5 4.5', ramp: ICE, shade: 15, stroke: 1 },
  ],
  25: [
    mark(BONE, 5, 'M0 0h15v15h-15z'),
    gem(CLAY, 'M0 0h7v4h-7zM8 0h7v4h-7zM0 5h3v4h-3zM4 5h7v4h-7zM12 5h3v4h-3zM0 10h7v5h-7zM8 10h7v5h-7z', {
      shade: 9,
      round: 1,
      edge: false,
      grain: 1,
    }),
  ],
  26: [
    gem(ICE, 'M6 2H9V5.2A5.4 4.6 0 1 1 6 5.2Z', { shade: 11, round: 1 }),
    gem(GREEN, 'M3 8H12A4.5 4.4 0 1 1 3 8Z', { edge: false }),
    mark(SAND, 10, 'M5 0h5v2h-5z'),
    mark(GREY, 15, 'M5 9h1v1h-1zM8 11h1v1h-1z'),
  ],
};

function slabShade(x: number, y: number): number {
  // Tested first, so the upper right and lower left corners belong to the dark side.
  if (x === TILE - 1 || y === TILE - 1) return 1;
  // Light along the top and left, with the brightest pixel where the two meet.
  if (x === 0 || y === 0) return x + y === 0 ? 9 : 7;
  // The face is a speckle of whole shades: a noise of 0 gives 3, and one of 0.4 gives 3.6, which
  // becomes 4.
  return Math.round(3.4 + 0.5 * noise(x, y));
}

/**
 * The world changes only the slab, so the tiles in THINGS look alike in all four. Tile 0 is in
 * neither table and comes out as plain SLATE of shade 0.
 */
export function drawTile(world: number, tile: number): Bitmap {
  const bitmap = createBitmap(TILE, TILE);
  const symbol = SYMBOLS[tile];
  // Covers the whole square before anything is drawn on it, so the pixels that the shapes leave
  // free are slab or plain dark ground.
  bitmap.fill([0, 0, TILE, TILE], symbol ? SLAB_RAMPS[world] : SLATE, symbol ? slabShade : 0);
  // SYMBOLS is asked first: a number entered in both tables would be drawn as a symbol, on a slab.
  // The outlines are in pixels of the tile, as no scale is passed.
  return drawReliefs(bitmap, symbol ?? THINGS[tile] ?? []);
}

/**
 * The place in the list is the tile's number, so the empty tile 0 has to stay in it.
 */
export const drawTiles = (world: number): Bitmap[] =>
  Array.from({ length: TILE_KINDS }, (_, tile) => drawTile(world, tile));

/** For the editor: one row of cells. */
export function drawTileSheet(world: number): Bitmap {
  // One cell for each kind, tile 0 included, so an editor can find a tile at its number times
  // CELL.
  const sheet = createBitmap(TILE_KINDS * CELL, CELL);
  // The offset of 1 leaves the first column and row of each cell free, the same place where
  // drawWell has its lines. Tile 3 starts at 3 * CELL + 1.
  for (const [tile, bitmap] of drawTiles(world).entries()) sheet.stamp(bitmap, tile * CELL + 1, 1);
  return sheet;
}
