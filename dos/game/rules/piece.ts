/** The falling piece of each player: what it is, where it is, and how the keys move it. */
import { CLASSIC_COLUMNS, TILE_EMPTY } from '../../../app/scripts/rules/classic/dos-formats.ts';
import { cellAt, DOWN, isSymbol, LANE, restingCell, rowOf, tiles } from './board.ts';
import { levelPool, levelSpawnColumn, levelSpeed } from './level.ts';
import { random } from './random.ts';

export const FRAMES_PER_SECOND = 70;
/** A row, in the 256ths of a pixel in which pieces fall. */
const ROW = 16 << 8;
const DROP_SPEED = 6 << 8;
const HOVER_FRAMES = 28;
/** A piece on the ground can still be slid for so long; in the lane, where landing is the end, for longer. */
const REST_FRAMES = 20;
const LANE_REST_FRAMES = 90;
const REPEAT_DELAY = 12;
const REPEAT_EVERY = 4;

export const piece = new Int32Array(2);
export const nextPiece = new Int32Array(2);
/** The cell that the piece is sinking into, and how far above it it still is. */
export const pieceCell = new Int32Array(2);
export const pieceLift = new Int32Array(2);
const hover = new Int32Array(2);
const rested = new Int32Array(2);
const heldDirection = new Int32Array(2);
const repeatIn = new Int32Array(2);
/** The drop key must be let go between two pieces, or one long press would bury the player. */
const dropArmed = new Uint8Array(2);

/** Any tile of the pool; but two times in five, a symbol that lies open on the board. */
export function dealPiece(player: number): number {
  const any = 1 + random(player, levelPool());
  const open = tiles[restingCell(player, random(player, CLASSIC_COLUMNS)) + DOWN];
  return random(player, 5) < 2 && isSymbol(open) ? open : any;
}

export function spawnPiece(player: number): void {
  piece[player] = nextPiece[player];
  nextPiece[player] = dealPiece(player);
  pieceCell[player] = cellAt(player, levelSpawnColumn(), LANE);
  pieceLift[player] = 0;
  hover[player] = HOVER_FRAMES;
  rested[player] = 0;
  heldDirection[player] = 0;
  dropArmed[player] = 0;
}

/** One frame of the key held: -1 left, 1 right, 0 none. Answers whether the piece moved. */
export function steerPiece(player: number, direction: number): boolean {
  const fresh = direction !== heldDirection[player];
  heldDirection[player] = direction;
  repeatIn[player]--;
  if (direction === 0 || (!fresh && repeatIn[player] > 0)) return false;
  const cell = pieceCell[player] + direction;
  // Held against something, the key stays ready, so that the piece slips into the first gap that it passes.
  repeatIn[player] = 0;
  if (tiles[cell] !== TILE_EMPTY) return false;
  repeatIn[player] = fresh ? REPEAT_DELAY : REPEAT_EVERY;
  pieceCell[player] = cell;
  if (tiles[cell - DOWN] !== TILE_EMPTY) pieceLift[player] = 0;
  return true;
}

/** One frame of falling. Answers whether the piece has landed. */
export function sinkPiece(player: number, dropHeld: boolean): boolean {
  if (!dropHeld) dropArmed[player] = 1;
  const dropping = dropHeld && dropArmed[player] === 1;
  hover[player] = dropping ? 0 : hover[player] - 1;
  if (hover[player] > 0) return false;

  pieceLift[player] -= dropping ? DROP_SPEED : 24 + 3 * levelSpeed();
  if (pieceLift[player] > 0) return false;
  if (tiles[pieceCell[player] + DOWN] === TILE_EMPTY) {
    pieceCell[player] += DOWN;
    pieceLift[player] += ROW;
    rested[player] = 0;
    return false;
  }
  pieceLift[player] = 0;
  rested[player]++;
  if (rowOf(pieceCell[player]) === LANE) return rested[player] >= LANE_REST_FRAMES;
  return dropping || rested[player] >= REST_FRAMES;
}
