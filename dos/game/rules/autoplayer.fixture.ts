/** A plain player with a person's reactions. It is written in the subset, to play in Node and in DOS alike. */
import { CLASSIC_COLUMNS, TILE_BOMB, TILE_SKULL } from '../../../app/scripts/rules/classic/dos-formats.ts';
import {
  bordersOnSkull,
  columnOf,
  countNeighbours,
  DOWN,
  isPrize,
  isSymbol,
  LANE,
  restingCell,
  rowOf,
  tiles,
} from './board.ts';
import { piece, pieceCell } from './piece.ts';
import { beginAttempt, FALLING, phase, phaseAge, playFrame, WON } from './play.ts';

const THINKING_FRAMES = 50;
const FRAMES_PER_TAP = 10;

function worthOf(column: number): number {
  const cell = restingCell(0, column);
  const tile = piece[0];
  if (rowOf(cell) === LANE || (tile === TILE_SKULL && bordersOnSkull(cell))) return -100;
  if (tile === TILE_BOMB) return -rowOf(cell);
  const links = isSymbol(tile) ? countNeighbours(cell, tile) : 0;
  return 20 * links + (isPrize(tiles[cell + DOWN]) ? 10 : 0) + rowOf(cell);
}

function bestColumn(): number {
  let best = 0;
  for (let column = 1; column < CLASSIC_COLUMNS; column++) if (worthOf(column) > worthOf(best)) best = column;
  return best;
}

/** Plays the level in `levelEntry` as player 1. Answers whether it was won. */
export function autoplay(seed: number): boolean {
  beginAttempt(0, seed);
  let goal = 0;
  while (phase[0] < WON) {
    if (phase[0] === FALLING && phaseAge[0] === 0) goal = bestColumn();
    const way = Math.max(-1, Math.min(1, goal - columnOf(pieceCell[0])));
    const ready = phaseAge[0] >= THINKING_FRAMES;
    playFrame(0, ready && phaseAge[0] % FRAMES_PER_TAP === 0 ? way : 0, ready && way === 0);
  }
  return phase[0] === WON;
}
