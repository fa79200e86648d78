/*
 * Plays seeded random games on a bench of the board's rules and checks rules that must hold
 * whatever happens: a turn ends exactly once, no cell is lost or doubled, and the board comes to
 * rest. Board, pieces, goal and moves draw from one random source, so the seed named in an error
 * replays the same game. Adding, removing or reordering a draw therefore changes what every seed
 * plays.
 */
import { describe, expect, it } from 'vitest';
import {
  ANVIL_TYPE,
  BLOCK_DEFS,
  configuredStandardTypes,
  isBoardCollectibleType,
  isFixedEditorBlockType,
} from '../../rules/block-table';
import { BOARD_ROWS, MAX_BOARD_COLS, MIN_BOARD_COLS } from '../../rules/board-tuning';
import { type RandomSource, seededRandom } from '../../rules/seeded-random';
import { drawBoard, drawnBoard, drawnCell } from './board-drawing.fixture';
import { createRulesBench, type RulesBench } from './rules.fixture';
import type { BlockType, Grid, SceneObject } from './types';

const OBSTACLES = ['#', '%', '=', '~', 'W', '&', '*', '@'];
const BLOCKS = BLOCK_DEFS.map((_, type) => type);
/**
 * What may come as a falling piece: the blocks without the anvil and the collectibles, plus the
 * negative ids of fixed obstacles.
 */
const FALLING_TYPES: BlockType[] = [
  ...BLOCKS.filter((type) => type !== ANVIL_TYPE && !isBoardCollectibleType(type)),
  ...[-1, -2, -3, -4, -5, -6, -7],
];

/**
 * Needs a list that isn't empty and a random number below 1; otherwise the index falls outside the
 * list.
 */
const pick = <Item>(items: readonly Item[], random: RandomSource): Item =>
  items[Math.floor(random() * items.length)];

/** Mostly a few symbols, so that links form; now and then any other block there is. */
function randomBoard(random: RandomSource, symbols: readonly BlockType[]): Grid {
  const cols = MIN_BOARD_COLS + Math.floor(random() * (MAX_BOARD_COLS - MIN_BOARD_COLS + 1));
  // Ranges from 3 to `BOARD_ROWS` + 2, so the top rows stay free for the piece, and the three
  // highest values leave the board empty.
  const top = 3 + Math.floor(random() * BOARD_ROWS);
  const grid = drawnBoard(new Array(cols).fill('.').join(' '));
  for (let row = top; row < BOARD_ROWS; row++) {
    for (let col = 0; col < cols; col++) {
      // Of all slots about 20% stay empty, 60% (0.8 × 0.75) get a common symbol, 14% (0.8 × 0.25 ×
      // 0.7) any block, and the remaining 6% an obstacle.
      if (random() < 0.2) continue;
      const cell = drawnCell('a');
      if (random() < 0.75) cell.type = pick(symbols, random);
      else if (random() < 0.7) cell.type = pick(BLOCKS, random);
      else Object.assign(cell, drawnCell(pick(OBSTACLES, random)), { type: undefined });
      // Changing the type alone leaves `kind` as it was drawn, so an anvil has to be marked here.
      if (cell.type === ANVIL_TYPE) cell.kind = 'anvil';
      if (random() < 0.1) cell._rotation = pick([90, 180, 270], random);
      // The board is centred on the origin and a slot is one unit wide: with 8 columns, column 0
      // lies at x = -3.5.
      cell.obj.position.set(col - cols / 2 + 0.5, BOARD_ROWS / 2 - row - 0.5, 0);
      grid[row][col] = cell;
    }
  }
  return grid;
}

/**
 * Keeps duplicates on purpose: the caller compares the length of this list with the size of a set
 * to find a cell that is on the board twice.
 */
function objectsOn(bench: RulesBench): SceneObject[] {
  const objects: SceneObject[] = [];
  for (const cells of bench.gameBoard.grid) {
    for (const cell of cells) if (cell) objects.push(cell.obj);
  }
  return objects;
}

function playSeed(seed: number): string {
  const random = seededRandom(seed);
  const symbols = configuredStandardTypes(3 + Math.floor(random() * 4));
  const grid = randomBoard(random, symbols);
  const goal = 200 + random() * 4000;
  const bench: RulesBench = createRulesBench({
    grid,
    random,
    missionsComplete: (score) => score >= goal,
    nextPiece: () => ({
      type: pick(random() < 0.85 ? symbols : FALLING_TYPES, random),
      col: Math.floor(random() * grid[0].length),
    }),
  });
  bench.cardState.bullPushCount = random() < 0.5 ? 1 : 0;
  bench.cardState.skullShieldCount = random() < 0.7 ? 1 : 0;
  // Taken before gravity and matching can remove anything, so it holds every object the game
  // starts with; pieces are added as they are played.
  const everPlaced = new Set(objectsOn(bench));
  const check = (what: string, holds: boolean) => {
    if (!holds) throw new Error(`seed ${seed}: ${what}\n${drawBoard(bench.gameBoard.grid)}`);
  };

  bench.gravity.apply();
  bench.spawnBlock();
  for (let turn = 0; turn < 25 && bench.runMode.running; turn++) {
    const piece = bench.gameBoard.current;
    const endsBefore = bench.turnEnds.length;
    // Some pieces land while the last cascade still resolves; some push on their way down.
    for (let frames = Math.floor(random() * 40); frames > 0; frames--) {
      bench.frame();
      if (random() < 0.3) bench.lowerPiece(1);
      if (random() < 0.1) bench.pushedBoard.tryHorizontalMove(random() < 0.5 ? -1 : 1);
    }
    // Goes on until the turn ends, dropping any piece in play. The limit of 3000 frames turns a
    // cascade that never finishes into a failed check instead of an endless loop.
    for (let frame = 0; frame < 3000 && bench.turnEnds.length === endsBefore; frame++) {
      if (bench.gameBoard.current) bench.dropPiece();
      else bench.frame();
    }
    if (piece) everPlaced.add(piece.obj);

    const ends = bench.turnEnds.slice(endsBefore);
    check(`turn ${turn} ended with ${ends.join(' and ') || 'nothing'}`, ends.length === 1);
    const placed = objectsOn(bench);
    const onBoard = new Set(placed);
    // A piece that is still the current one when the turn has ended, and so may lie neither on the
    // grid nor among the removed objects, is exempt from the count below.
    const isPlaying = bench.gameBoard.current === piece ? piece?.obj : null;
    check('a cell is on the board twice', onBoard.size === placed.length);
    for (const obj of onBoard) check('a cell came from nowhere', everPlaced.has(obj));
    for (const obj of everPlaced) {
      const places = Number(onBoard.has(obj)) + Number(bench.removed.has(obj));
      check('a cell was lost or doubled', places === 1 || obj === isPlaying);
    }
  }

  // A game that is still running after its last turn gets time to finish its cascades before the
  // board is judged.
  for (let frame = 0; frame < 3000 && bench.runMode.running && !bench.atRest(); frame++) bench.frame();
  if (bench.runMode.running) {
    check('the board never settles', bench.atRest());
    check(
      'a cell hangs in the air',
      !bench.gravity.apply({ blockers: bench.pushedBoard.currentGravityBlockers() }),
    );
  }
  // An obstacle can fall as a piece with a negative id, but on the board only its `kind` tells
  // what it is.
  for (const cells of bench.gameBoard.grid) {
    for (const cell of cells) check('an obstacle has a type', !isFixedEditorBlockType(cell?.type));
  }
  return `${bench.turnEnds.join()} ${bench.score}\n${drawBoard(bench.gameBoard.grid)}`;
}

describe('random turns on random boards', () => {
  it('end once each, lose no cell and come to rest', { timeout: 30_000 }, () => {
    const ends = new Set<string>();
    for (let seed = 1; seed <= 200; seed++) {
      const played = playSeed(seed);
      // Cuts the score off the first line by removing the last space and what follows. The names
      // of the ends contain spaces themselves, so splitting at spaces would break them.
      for (const end of played.split('\n')[0].replace(/ \S+$/, '').split(',')) ends.add(end);
    }
    // Demands that the seeds together reach all three ends and no other, so a change to the odds
    // or the goal can fail here although the rules still hold.
    expect(ends).toEqual(new Set(['next piece', 'level won', 'game over']));
  });

  it('are the same for the same seed', () => {
    expect(playSeed(7)).toBe(playSeed(7));
  });
});
