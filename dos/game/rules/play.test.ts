/*
 * Plays turns frame by frame and checks the board, links, score and cause of loss that come of
 * them. Levels are drawn as strings, encoded like the level file and copied into levelEntry before
 * an attempt begins. The rules keep their state in module variables that the tests share, so
 * begin, or beginJourney for the lives, has to run first in each test.
 */
import { expect, test } from 'vitest';
import { smallClassicCampaign } from '../../../app/scripts/rules/classic/campaign.fixture.ts';
import { encodeClassicLevels } from '../../../app/scripts/rules/classic/campaign-file.ts';
import {
  CAUSE_OVERFLOW,
  CAUSE_SKULL,
  CAUSE_TIMEOUT,
  TILE_BOMB,
  TILE_GIFT,
  TILE_SKULL,
  TILE_STONE,
} from '../../../app/scripts/rules/classic/dos-formats.ts';
import { boardOf } from '../../levels/first-campaign.ts';
import { cellAt, rowOf, tiles } from './board.ts';
import { beginJourney, goToNextWorld, isLifeDue, lives } from './journey.ts';
import { levelEntry } from './level.ts';
import { nextPiece, piece, pieceCell } from './piece.ts';
import {
  beginAttempt,
  cause,
  FALLING,
  LOST,
  linksLeft,
  phase,
  phaseAge,
  playFrame,
  score,
  secondsLeft,
  WON,
} from './play.ts';

/** Pieces enter in the fourth column. */
function begin(drawing: string, { timer = 60, target = 20 } = {}): void {
  const boards: [number[][], number[][]] = [boardOf(drawing), boardOf(drawing)];
  // The 168 bytes are one entry as levelTile reads it: 8 of header, then two boards of 10 rows by
  // 8 columns.
  levelEntry.set(encodeClassicLevels(smallClassicCampaign({ timer, target, boards })).subarray(20, 188));
  score.fill(0);
  for (const player of [0, 1]) beginAttempt(player, 7);
}

/** Drops this tile straight down and waits for the next turn. */
function drop(tile: number, player = 0): void {
  piece[player] = tile;
  // A frame with the key up arms the drop; sinkPiece ignores a drop key held since the piece
  // appeared.
  playFrame(player, 0, false);
  do playFrame(player, 0, true);
  while (phase[player] < WON && !(phase[player] === FALLING && phaseAge[player] === 0));
}

const board = (player = 0) =>
  Array.from({ length: 10 }, (_, row) =>
    Array.from({ length: 8 }, (_, column) => tiles[cellAt(player, column, row)]),
  );

// After its name, each case gives the board before, the tile dropped, the board after and the
// links made. In the case of falling, the 1 lands beside the other 1 and both go; the upper 2 then
// sinks to the bottom row next to its twin, which makes 2 links.
test.each([
  ['unlike symbols stay', '...2....', 1, '...1.... ...2....', 0],
  ['twins link at a corner', '..12....', 1, '...2....', 1],
  ['twins that were laid out together wait', '22......', 1, '22.1....', 0],
  ['a link takes the whole group', '.11.....', 1, '........', 2],
  ['what falls links in turn', '..2..... .21.....', 1, '........', 2],
  ['a link breaks ice, and what it held falls', '....3... ....=... ..1.....', 1, '....3...', 1],
  ['bricks hang and stones fall', '..#.O... ........ ........', 1, '..#..... ........ ...1O...', 0],
  ['a bomb takes all around it and sets off the next', '.O#.B#O.', TILE_BOMB, '.O....O.', 0],
  ['a link sets off a bomb', '..1.BO2.', 1, '......2.', 1],
  ['skulls may meet at a corner', '..X1....', TILE_SKULL, '...X.... ..X1....', 0],
  ['landing on a potion banishes the skulls', 'X..P...X', 1, '...1....', 0],
])('%s', (_, before, tile, after, links) => {
  begin(before);
  drop(tile);
  expect(board()).toEqual(boardOf(after));
  expect([phase[0], 20 - linksLeft[0]]).toEqual([FALLING, links]);
});

test('the second wave of a chain counts double, and the last link wins', () => {
  begin('..2..... .21.....', { target: 2 });
  drop(1);
  expect([score[0], phase[0]]).toEqual([60 + 110, WON]);
});

test('three links at once bring a gift, and the rival a stone', () => {
  // The dropped 1 joins three others into a group of 4, which is 3 links.
  begin('.11.1...');
  drop(1);
  drop(2, 1);
  expect(board().flat().filter(Boolean)).toEqual([TILE_GIFT]);
  expect(board(1).flat()).toContain(TILE_STONE);
});

test('a potion adds time and a gift holds a bomb', () => {
  begin('..1.P...');
  tiles[cellAt(0, 1, 9)] = TILE_GIFT;
  drop(1);
  expect([secondsLeft(0), piece[0]]).toEqual([75, TILE_BOMB]);
});

// In the overflow case the brick fills the fourth column of the top row, so the piece cannot leave
// the lane and lands there.
test.each([
  [CAUSE_SKULL, '..X.....', TILE_SKULL],
  [CAUSE_OVERFLOW, `...#....${' ........'.repeat(9)}`, 1],
])('an attempt is lost by cause %i', (why, drawing, tile) => {
  begin(drawing);
  drop(tile);
  expect([phase[0], cause[0]]).toEqual([LOST, why]);
});

test.each([
  [1, CAUSE_TIMEOUT],
  [0, 0],
])('after a second, a timer of %i gives cause %i', (timer, why) => {
  begin('........', { timer });
  for (let frame = 0; frame < 70; frame++) playFrame(0, 0, false);
  expect(cause[0]).toBe(why);
});

test('a key held against a wall slips the piece into the first gap', () => {
  begin(`${'###..... '.repeat(9)}........`);
  piece[0] = 1;
  // Left is held only from the second row down, since in the lane nothing would stop the piece
  // from sliding away over the bricks.
  do playFrame(0, rowOf(pieceCell[0]) > 0 ? -1 : 0, false);
  while (phaseAge[0] > 0);
  expect(board()[9]).toEqual([1, 0, 0, 0, 0, 0, 0, 0]);
});

test('both players get the same board and the same first pieces', () => {
  begin('???????? ????????');
  expect(board(1)).toEqual(board(0));
  expect([piece[1], nextPiece[1]]).toEqual([piece[0], nextPiece[0]]);
  expect(Math.max(...board().flat())).toBeLessThanOrEqual(5);
});

test('a door promises a life only to who still has room for it', () => {
  beginJourney(1, 0, 0);
  const doors = [1, 2, 3].map(() => {
    const before = lives[0];
    // Asked before the door, which changes the lives: 3 go to 4, then to 5, where there is no more
    // room.
    const isPromised = isLifeDue();
    goToNextWorld();
    return [isPromised, lives[0] - before];
  });
  expect(doors).toEqual([
    [true, 1],
    [true, 1],
    [false, 0],
  ]);
});
