/*
 * Paints one player's board from the rules' arrays and changes nothing in them. drawBoard lays
 * down the resting tiles first, then adds what the phase calls for: the falling piece with its
 * landing frame, or the doomed tiles bursting beneath the points they earned. The burst takes its
 * age as an argument, so the intro can run it on a clock of its own.
 */
import {
  CLASSIC_COLUMNS,
  CLASSIC_ROWS,
  TILE_BOMB,
  TILE_EMPTY,
  TILE_SKULL,
} from '../../../app/scripts/rules/classic/dos-formats.ts';
import { BOARD_WIDTH, BOARD_Y, CELL, FIRE, GOLD, GREY, ICE, RED, SLATE, TILE } from '../art-layout.ts';
import { centrePen, digitsOf, write, writeCentredNumber, writeNumber } from '../pc/text.ts';
import { drawBox, drawOutline, drawShard, drawTile, frame } from '../pc/video.ts';
import { bordersOnSkull, cellAt, columnOf, DOWN, doomed, LANE, rowOf, tiles } from '../rules/board.ts';
import { piece, pieceCell, pieceLift } from '../rules/piece.ts';
import { CLEARING, chain, FALLING, phase, phaseAge, wavePoints } from '../rules/play.ts';

const FLASH_FRAMES = 10;

/** A tile on its way out: it flashes, and then flies apart in four. */
export function drawBursting(x: number, y: number, tile: number, age: number): void {
  if (age < FLASH_FRAMES) {
    drawTile(x, y, tile);
    if (age & 4) drawBox(x, y, TILE, TILE, GREY + 15);
    else drawOutline(x - 1, y - 1, TILE + 2, TILE + 2, GOLD + 14);
    return;
  }
  const flight = age - FLASH_FRAMES;
  // With CLEARING_FRAMES at 24 the last age drawn is 23, so flight ends at 13 and size at 1; one
  // more frame would bring size to 0.
  const size = 7 - (flight >> 1);
  const sag = (flight * flight) >> 3;
  for (let quarter = 0; quarter < 4; quarter++) {
    const right = quarter & 1;
    const lower = quarter >> 1;
    const shardX = right ? x + 8 + flight : x + 7 - size - flight;
    // Upper shards climb two pixels a frame while the sag pulls them back: at flight 8 they are 16
    // - 8 = 8 pixels up, at 13 only 26 - 21 = 5. Lower ones just sink.
    const shardY = (lower ? y + 8 : y - flight - flight) + sag;
    drawShard(shardX, shardY, tile, right ? 7 : 8 - size, lower ? 7 : 8 - size, size);
  }
  if (tile !== TILE_BOMB) return;
  for (let ring = 0; ring < 4; ring++) {
    const reach = 4 + flight + ring;
    drawOutline(x + 7 - reach, y + 7 - reach, 2 * reach + 1, 2 * reach + 1, FIRE + ring * 2);
  }
}

function yOf(cell: number): number {
  return BOARD_Y + 1 + rowOf(cell) * CELL;
}

/** The piece, and a frame where it would land: a red one, if that would be the end. */
function drawPiece(player: number, left: number): void {
  let landing = pieceCell[player];
  while (tiles[landing + DOWN] === TILE_EMPTY) landing += DOWN;
  const x = left + 1 + columnOf(landing) * CELL;
  // The same two tests as in land(), made ahead of time; if a rule there changes, this warning has
  // to follow.
  const fatal = rowOf(landing) === LANE || (piece[player] === TILE_SKULL && bordersOnSkull(landing));
  drawOutline(x, yOf(landing), TILE, TILE, fatal ? RED + 7 + (frame & 4) : SLATE + 7);
  drawTile(x, yOf(pieceCell[player]) - (pieceLift[player] >> 8), piece[player]);
}

function drawWave(player: number, left: number): void {
  let x = 0;
  let y = 0;
  // From the bottom up, so that x and y are left at the last doomed tile of the highest row, where
  // the points then rise.
  for (let row = CLASSIC_ROWS - 1; row >= 0; row--) {
    const first = cellAt(player, 0, row);
    for (let column = 0; column < CLASSIC_COLUMNS; column++) {
      if (!doomed[first + column]) continue;
      x = left + 1 + column * CELL;
      y = yOf(first);
      drawBursting(x, y, tiles[first + column], phaseAge[player]);
    }
  }
  x = Math.max(left + 24, Math.min(left + BOARD_WIDTH - 24, x + 8));
  y -= 8 + (phaseAge[player] >> 2);
  writeCentredNumber(x, y, wavePoints[player], 1, GOLD);
  if (chain[player] < 2) return;
  centrePen(x, y - 9, 6 + digitsOf(chain[player]), ICE);
  write('CHAIN ');
  writeNumber(chain[player], 1);
}

export function drawBoard(player: number, left: number): void {
  for (let row = LANE; row < CLASSIC_ROWS; row++) {
    const first = cellAt(player, 0, row);
    const y = yOf(first);
    for (let column = 0; column < CLASSIC_COLUMNS; column++) {
      const tile = tiles[first + column];
      // Doomed tiles are left to drawWave, or a whole tile would show behind its own shards.
      if (tile !== TILE_EMPTY && !doomed[first + column]) drawTile(left + 1 + column * CELL, y, tile);
    }
  }
  if (phase[player] === FALLING) drawPiece(player, left);
  else if (phase[player] === CLEARING) drawWave(player, left);
}
