/*
 * Checks the choice of the spawn column on boards drawn from the top row down and filled up with
 * empty rows to 14. The fixed rules come first, such as the middle, the co-op sides and the last
 * placement; then drawings set room, skulls and distance against each other.
 */
import { describe, expect, it } from 'vitest';
import { isBoardCollectibleType, SKULL_TYPE } from '../../../rules/block-table';
import { drawnBoard } from '../board-drawing.fixture';
import type { Grid } from '../types';
import { chooseSpawnColumn, type SpawnColumnOptions } from './spawn-column';

const EMPTY = '. . . . . . . .';

/** The drawing starts at the top row here. */
function choose(drawing: string, options: Partial<SpawnColumnOptions> = {}) {
  const grid: Grid = drawnBoard(drawing, drawing.trim().split('\n').length);
  const cols = grid[0]?.length ?? 0;
  while (grid.length < 14) grid.push(new Array(cols).fill(null));
  return chooseSpawnColumn({
    grid,
    rows: 14,
    cols,
    lastPlacedCol: -1,
    skullType: SKULL_TYPE,
    isBoardCollectibleType,
    ...options,
  });
}

describe('spawn column', () => {
  it('starts in the middle, beside it in co-op', () => {
    expect([8, 7, 3, 12].map((cols) => choose(new Array(cols).fill('.').join(' ')))).toEqual([4, 3, 1, 6]);
    const coop = (drawing: string) =>
      [0, 1].map((coopPlayerIndex) => choose(drawing, { coopMode: true, coopPlayerIndex }));
    expect(coop(EMPTY)).toEqual([3, 5]);
    expect(coop('. . .')).toEqual([0, 2]);
  });

  it('stays in the column of the last placement, or ends the game', () => {
    expect(choose(EMPTY, { lastPlacedCol: 6 })).toBe(6);
    expect(choose('. . . . . . a .', { lastPlacedCol: 6 })).toBeNull();
    // Column 9 lies outside the eight columns, so it counts as no placement.
    expect(choose(EMPTY, { lastPlacedCol: 9 })).toBe(4);
    // The free column 2 is not tried: a forced middle that is taken ends the game.
    expect(choose('. . . . a . . .', { forceCenter: true, lastPlacedCol: 2 })).toBeNull();
  });

  // Within a group the distance to column 4 decides, and the lower column wins a tie. In the
  // narrow case, column 3 has a block right below the top but no skull, while column 4 has free
  // rows above a skull.
  it.each([
    ['the leftmost of two as near', '. . . . a . . .', 3],
    ['room below the top', '. . . . . . . .\n. . a a a a . .', 6],
    [
      'no skull on top',
      '. . . . . . . .\n. . . . . . . .\n. . . . . . . .\n. . . . . . . .\n. . . S S S . .',
      2,
    ],
    [
      'a safe narrow column before a roomy skull',
      'a a a . . a a a\n. . . b . . . .\n. . . . . . . .\n. . . . . . . .\n. . . . S . . .',
      3,
    ],
    ['a skull when nothing else is left', 'a a S . a a a a\n. . . S . . . .', 3],
    ['nothing on a full top row', 'a a a a a a a a', null],
  ])('prefers %s', (_, drawing, col) => {
    expect(choose(drawing)).toBe(col);
  });

  it('lets a reward that still falls through', () => {
    const grid = drawnBoard('. . . . Po . . .', 1);
    while (grid.length < 14) grid.push(new Array(8).fill(null));
    expect(choose(EMPTY, { grid })).toBe(3);
    Object.assign(grid[0]?.[4] ?? {}, { _secretRewardFallCellsPerSecond: 3 });
    expect(choose(EMPTY, { grid })).toBe(4);
  });
});
