import { Object3D } from 'three';
import { expect } from 'vitest';
import {
  ANVIL_TYPE,
  BLOCK_DEFS,
  blockIdToIndex,
  blockIndexToId,
  NORMAL_BLOCK_COUNT,
} from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import type { BlockType, BoardCell, CellKind, Grid, GridSlot } from './types';

/*
 * Boards drawn as text, for tests. Slots are separated by spaces, '.' is empty. A drawing shows the lowest
 * rows of the board; the rows above it are empty.
 *
 *   a to u   the 21 standard symbols in table order: a circle, b diamond, c emerald, d oval_v, e oval_h,
 *            f rhombus, g square, h cross, i drop, j triangle, k triangle_invert, l heart, m star5,
 *            n doughnut, o clover, p star8, q moon, r octagon, s crown, t ghost, u pacman
 *   S B P K  skull, bomb, portal, hook          I  ice          J  joker       ?  mystery block
 *   Sa Me An sand, metal, anvil                 Fl board flip clock
 *   Ib Po Eq ice boot, potion, earthquake       Bc Cu Gg  board clear, card upgrade, secret goggles
 *   C1 to C4 chests: bronze, silver, gold, jewels              Gb  gold bag
 *   H1 to H3 hourglasses: bronze, silver, gold
 *   # %      brick, damaged brick               =  steel        ~  lava        W  wooden crate
 *   &        cursed statue                      *  gear         @  black hole
 *
 * After the block, in this order:
 *
 *   (Gb)     what it hides, or what a mystery block becomes; () hides nothing for good
 *   > v <    turned by 90, 180, 270 degrees
 *   !        an obstacle that falls             -  a cell that hangs in place without support
 *   '        placed by the player
 *
 *   #(Gb)!'  a brick with a gold bag inside, placed by the player and falling
 */

const SYMBOLS: Record<string, string> = {
  skull: 'S',
  bomb: 'B',
  ice: 'I',
  ice_boot: 'Ib',
  potion: 'Po',
  earthquake: 'Eq',
  goldbag: 'Gb',
  chest_bronze: 'C1',
  chest_silver: 'C2',
  chest_gold: 'C3',
  chest_jewels: 'C4',
  hourglass_bronze: 'H1',
  hourglass_silver: 'H2',
  hourglass_gold: 'H3',
  sand: 'Sa',
  metal: 'Me',
  anvil: 'An',
  mistery: '?',
  portal: 'P',
  joker: 'J',
  hook: 'K',
  board_clear: 'Bc',
  card_upgrade: 'Cu',
  secret_goggles: 'Gg',
  board_flip: 'Fl',
  brick: '#',
  brick_damaged: '%',
  steel: '=',
  lava: '~',
  woodencrate: 'W',
  cursed_statue: '&',
  steampunk_gear: '*',
  black_hole: '@',
  random_item: 'Ri',
};
BLOCK_DEFS.slice(0, NORMAL_BLOCK_COUNT).forEach((def, type) => {
  SYMBOLS[def.id] = String.fromCharCode('a'.charCodeAt(0) + type);
});

const TYPE_BY_SYMBOL = new Map(Object.entries(SYMBOLS).map(([id, symbol]) => [symbol, blockIdToIndex(id)]));

const TURNS = ['', '>', 'v', '<'];
const TOKEN = /^(..??)(?:\((.*)\))?([>v<]?)(!?)(-?)('?)$/;

function typeOf(symbol: string): BlockType {
  const type = TYPE_BY_SYMBOL.get(symbol);
  if (type === undefined) throw new Error(`The drawing has no block "${symbol}"`);
  return type;
}

/** One cell from its drawing, such as `a`, `b>` or `#(Gb)`. */
export function drawnCell(token: string): BoardCell {
  const [, symbol, inside, turn, falls, hangs, placed] = token.match(TOKEN) ?? [];
  if (symbol === undefined) throw new Error(`No drawing of a cell: "${token}"`);
  const type = typeOf(symbol);
  const cell: BoardCell = { obj: new Object3D() };
  cell.obj.userData.typeIdx = type;
  if (type >= 0) {
    cell.type = type;
    if (type === ANVIL_TYPE) Object.assign(cell, { kind: 'anvil', anvilStrength: 1 });
  } else {
    cell.kind = blockIndexToId(type).replace('_damaged', '') as CellKind;
    cell.fixed = !falls;
    if (cell.kind === 'brick') cell.resistance = symbol === '%' ? 1 : 2;
  }
  if (falls) cell.gravity = true;
  if (hangs) cell.gravity = false;
  if (inside !== undefined) {
    const content = inside === '' ? null : typeOf(inside);
    if (symbol === '?') cell.mysteryTargetType = content ?? undefined;
    else cell.hiddenRewardType = content;
  }
  if (turn) cell._rotation = TURNS.indexOf(turn) * 90;
  if (placed) cell._dropped = true;
  return cell;
}

/** The grid of a drawing, `rows` high. Every scene object stands at the centre of its cell. */
export function drawnBoard(drawing: string, rows = BOARD_ROWS): Grid {
  const drawn = drawing
    .trim()
    .split('\n')
    .map((line) => line.trim().split(/\s+/));
  const cols = drawn[0]?.length ?? 0;
  if (drawn.length > rows || drawn.some((line) => line.length !== cols)) {
    throw new Error(`Not a board of at most ${rows} equally long rows:\n${drawing}`);
  }
  const above = Array.from({ length: rows - drawn.length }, () => new Array<string>(cols).fill('.'));
  return [...above, ...drawn].map((line, row) =>
    line.map((token, col) => {
      if (token === '.') return null;
      const cell = drawnCell(token);
      cell.obj.position.set(col - cols / 2 + 0.5, rows / 2 - row - 0.5, 0);
      return cell;
    }),
  );
}

function cellText(cell: GridSlot | undefined): string {
  if (!cell) return '.';
  const id =
    cell.type !== undefined && cell.type >= 0
      ? blockIndexToId(cell.type)
      : cell.kind === 'brick' && (cell.resistance ?? 2) <= 1
        ? 'brick_damaged'
        : String(cell.kind);
  const content = cell.mysteryTargetType ?? cell.hiddenRewardType;
  const obstacle = cell.type === undefined;
  return [
    SYMBOLS[id] ?? `<${id}>`,
    content === undefined ? '' : `(${content === null ? '' : SYMBOLS[blockIndexToId(content)]})`,
    TURNS[((((cell._rotation ?? 0) / 90) % 4) + 4) % 4],
    obstacle && !cell.fixed ? '!' : '',
    cell.gravity === false && !cell.fixed ? '-' : '',
    cell._dropped ? "'" : '',
  ].join('');
}

/** The drawing of a grid, from its highest filled row down. */
export function drawBoard(grid: Grid): string {
  const lines = grid.map((row) => Array.from(row, cellText));
  const top = lines.findIndex((line) => line.some((text) => text !== '.'));
  const shown = lines.slice(top < 0 ? -1 : top);
  const width = Math.max(1, ...shown.flat().map((text) => text.length));
  return shown
    .map((line) =>
      line
        .map((text) => text.padEnd(width))
        .join(' ')
        .trimEnd(),
    )
    .join('\n');
}

/** Checks that a grid looks like the drawing; a failure shows both boards. */
export function expectBoard(grid: Grid, drawing: string): void {
  expect(drawBoard(grid)).toBe(drawBoard(drawnBoard(drawing, grid.length)));
}
