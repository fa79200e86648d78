/**
 * Both players' boards in one array. Each is ringed with walls, so that a neighbour can be looked at without
 * asking where the board ends, and has a lane above its ten rows, in which pieces enter.
 */
import {
  CLASSIC_COLUMNS,
  CLASSIC_ROWS,
  TILE_BOMB,
  TILE_BRICK,
  TILE_EMPTY,
  TILE_GIFT,
  TILE_ICE,
  TILE_POTION,
  TILE_RANDOM,
  TILE_SKULL,
} from '../../../app/scripts/rules/classic/dos-formats.ts';
import { levelPool, levelTile } from './level.ts';
import { CHANCE, random } from './random.ts';

export const LANE = -1;
/** From a cell to the one below. */
export const DOWN = CLASSIC_COLUMNS + 2;
const CELLS = DOWN * (CLASSIC_ROWS + 3);
const WALL = TILE_POTION + 1;
/** The four sides first, then the four corners. */
const AROUND = new Int32Array([-DOWN, -1, 1, DOWN, -DOWN - 1, -DOWN + 1, DOWN - 1, DOWN + 1]);
const SIDES = 4;

export const tiles = new Uint8Array(2 * CELLS);
const LINKED = 1;
const STRUCK = 2;
/** What is about to leave the board, and why. */
export const doomed = new Uint8Array(2 * CELLS);
/** What has moved since links were last looked for: blocks that merely stand side by side don't link. */
const stirred = new Uint8Array(2 * CELLS);

export function cellAt(player: number, column: number, row: number): number {
  return player * CELLS + (row + 2) * DOWN + column + 1;
}

export function columnOf(cell: number): number {
  return (cell % DOWN) - 1;
}

export function rowOf(cell: number): number {
  return Math.trunc((cell % CELLS) / DOWN) - 2;
}

function firstCell(player: number): number {
  return cellAt(player, 0, 0);
}

function lastCell(player: number): number {
  return cellAt(player, CLASSIC_COLUMNS - 1, CLASSIC_ROWS - 1);
}

export function isSymbol(tile: number): boolean {
  return tile > TILE_EMPTY && tile < TILE_GIFT && tile !== TILE_SKULL && tile !== TILE_BOMB;
}

export function isPrize(tile: number): boolean {
  return tile === TILE_GIFT || tile === TILE_POTION;
}

function hasWeight(tile: number): boolean {
  return tile !== TILE_EMPTY && tile !== TILE_ICE && tile !== TILE_BRICK && tile !== WALL;
}

function countAround(cell: number, tile: number, directions: number): number {
  let count = 0;
  for (let way = 0; way < directions; way++) if (tiles[cell + AROUND[way]] === tile) count++;
  return count;
}

/** At a side or a corner. */
export function countNeighbours(cell: number, tile: number): number {
  return countAround(cell, tile, AROUND.length);
}

export function bordersOnSkull(cell: number): boolean {
  return countAround(cell, TILE_SKULL, SIDES) > 0;
}

/** Where a piece dropped straight down this column comes to rest. */
export function restingCell(player: number, column: number): number {
  let cell = cellAt(player, column, LANE);
  while (tiles[cell + DOWN] === TILE_EMPTY) cell += DOWN;
  return cell;
}

export function put(cell: number, tile: number): void {
  tiles[cell] = tile;
  stirred[cell] = 1;
}

/** Lets everything that hangs in the air fall by one row. Answers whether anything did. */
export function fallOneRow(player: number): boolean {
  const first = firstCell(player);
  let fell = false;
  for (let cell = lastCell(player); cell >= first; cell--) {
    if (tiles[cell + DOWN] !== TILE_EMPTY || !hasWeight(tiles[cell])) continue;
    put(cell + DOWN, tiles[cell]);
    tiles[cell] = TILE_EMPTY;
    fell = true;
  }
  return fell;
}

/** A symbol of the pool, unlike its neighbours if a few tries can find one. */
function randomSymbolFor(cell: number): number {
  let symbol = 1;
  for (let tries = 0; tries < 16; tries++) {
    const tile = 1 + random(CHANCE, levelPool());
    if (!isSymbol(tile)) continue;
    symbol = tile;
    if (countNeighbours(cell, symbol) === 0) break;
  }
  return symbol;
}

/** Lays out the level's board, at rest. */
export function setUpBoard(player: number): void {
  const end = (player + 1) * CELLS;
  for (let cell = player * CELLS; cell < end; cell++) tiles[cell] = WALL;
  for (let column = 0; column < CLASSIC_COLUMNS; column++) {
    tiles[cellAt(player, column, LANE)] = TILE_EMPTY;
    for (let row = 0; row < CLASSIC_ROWS; row++)
      tiles[cellAt(player, column, row)] = levelTile(player, column, row);
  }
  while (fallOneRow(player)) {}
  for (let cell = player * CELLS; cell < end; cell++) {
    if (tiles[cell] === TILE_RANDOM) tiles[cell] = randomSymbolFor(cell);
    doomed[cell] = 0;
    stirred[cell] = 0;
  }
}

/** Dooms a cell. A bomb takes all eight around it along, whatever they are. */
export function doom(cell: number): void {
  if (doomed[cell] || tiles[cell] === WALL || tiles[cell] === TILE_EMPTY) return;
  doomed[cell] = STRUCK;
  if (tiles[cell] !== TILE_BOMB) return;
  for (let way = 0; way < AROUND.length; way++) doom(cell + AROUND[way]);
}

/** Dooms the like symbols that hang together with this one, and gives their number. */
function doomGroup(cell: number, symbol: number): number {
  if (tiles[cell] !== symbol || doomed[cell]) return 0;
  doomed[cell] = LINKED;
  let size = 1;
  for (let way = 0; way < AROUND.length; way++) size += doomGroup(cell + AROUND[way], symbol);
  return size;
}

function isFragile(tile: number): boolean {
  return tile === TILE_ICE || tile === TILE_BOMB || isPrize(tile);
}

/**
 * Dooms every group that a stirred symbol belongs to, and the ice, bombs and prizes that touch one.
 * Gives the links made: a group of n is n - 1 links.
 */
export function doomLinks(player: number): number {
  const first = firstCell(player);
  const last = lastCell(player);
  let links = 0;
  for (let cell = first; cell <= last; cell++) {
    const tile = tiles[cell];
    if (stirred[cell] && !doomed[cell] && isSymbol(tile) && countNeighbours(cell, tile) > 0)
      links += doomGroup(cell, tile) - 1;
    stirred[cell] = 0;
  }
  if (links === 0) return 0;
  for (let cell = first; cell <= last; cell++) {
    if (doomed[cell] !== LINKED) continue;
    for (let way = 0; way < AROUND.length; way++)
      if (isFragile(tiles[cell + AROUND[way]])) doom(cell + AROUND[way]);
  }
  return links;
}

export function doomAll(player: number, tile: number): void {
  const last = lastCell(player);
  for (let cell = firstCell(player); cell <= last; cell++) if (tiles[cell] === tile) doom(cell);
}

/** How many of this tile are doomed; of any tile, for `TILE_RANDOM`. */
export function countDoomed(player: number, tile: number): number {
  const last = lastCell(player);
  let count = 0;
  for (let cell = firstCell(player); cell <= last; cell++)
    if (doomed[cell] && (tile === TILE_RANDOM || tiles[cell] === tile)) count++;
  return count;
}

export function removeDoomed(player: number): void {
  const last = lastCell(player);
  for (let cell = firstCell(player); cell <= last; cell++) {
    if (doomed[cell]) tiles[cell] = TILE_EMPTY;
    doomed[cell] = 0;
  }
}
