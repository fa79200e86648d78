/*
 * Checks the layouts on an empty stage that mostly gets the midgame band first, because the
 * showcases have to cut into blocks already there. Columns are read from the floor upwards, so the
 * expected lists begin with the lowest block. The last test needs no board and checks the choice
 * of level.
 */
import { expect, test } from 'vitest';
import {
  BLACK_HOLE_BLOCK_TYPE,
  configuredStandardTypes,
  ICE_TYPE,
  SKULL_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../rules/block-table';
import { preferredLevelOffset, SCENE } from './scene-table';
import { layGear, layIceRunway, layLinkOfFour, layMidgame, loadCrate } from './showcases';
import { emptyStage } from './stage-board.fixture';

/**
 * The layouts take their blocks from this same list, so the first three are the ones they lay.
 */
const [FIRST, SECOND, THIRD] = configuredStandardTypes();

function midgame(cols: number) {
  const { board, grid, scene } = emptyStage(cols);
  layMidgame(board, 0);
  /** From the floor upwards. */
  const column = (col: number) => grid.flatMap((line) => line[col]?.type ?? []).reverse();
  return { board, grid, scene, column };
}

test('the midgame band is three to six rows high, and nothing in it links', () => {
  const { board, grid, column } = midgame(8);
  // The height is 3 plus the rest of three times the column divided by 4: column 1 gives 3 + 3 =
  // 6, column 2 gives 3 + 2 = 5.
  expect(grid[0]?.map((_, col) => column(col).length)).toEqual([3, 6, 5, 4, 3, 6, 5, 4]);
  // Looking below and to the right is enough, as every pair of neighbours is then met once.
  const links = grid.flatMap((line, row) =>
    line.filter(
      (cell, col) =>
        cell && [board.at(row + 1, col), board.at(row, col + 1)].some((next) => next?.type === cell.type),
    ),
  );
  expect(links).toEqual([]);
});

// Half the width rounded down, kept at least two columns from either edge: 5 gives 2, 12 gives 6.
test.each([
  [5, 2],
  [8, 4],
  [12, 6],
])('on %i columns the link of four waits in column %i, and no picture is left behind', (cols, col) => {
  const { board, grid, scene, column } = midgame(cols);
  expect(layLinkOfFour(board, SKULL_TYPE)).toEqual({ targetType: SKULL_TYPE, col });
  // The shaft holds only its floor block, so the piece can fall all the way.
  expect(column(col)).toEqual([SKULL_TYPE]);
  expect(column(col - 1).slice(0, 2)).toEqual([FIRST, SKULL_TYPE]);
  expect(column(col + 1).slice(0, 2)).toEqual([SECOND, SKULL_TYPE]);
  // One picture for each filled cell: replaced and removed blocks must have taken theirs along.
  expect(scene.children).toHaveLength(grid.flat().filter(Boolean).length);
});

test('a narrow board has no room for it', () => {
  expect(layLinkOfFour(midgame(4).board, SKULL_TYPE)).toBeNull();
});

test('one ice block is no runway, two are', () => {
  const { board, column } = midgame(8);
  // Row 13 is the floor, and placing there replaces the band's block.
  board.place(13, 3, ICE_TYPE);
  expect(layIceRunway(board)).toBeNull();
  board.place(13, 4, ICE_TYPE);
  expect(layIceRunway(board)).toMatchObject({ col: 3, spawnCol: 2 });
  // The column after the last ice block is cleared down to its floor block as well, while columns
  // 2 and 6 keep their five rows.
  expect([2, 3, 4, 5, 6].map((col) => column(col).length)).toEqual([5, 1, 1, 1, 5]);
});

test('a crate carries two blocks and waits for a third kind', () => {
  const { board, column } = midgame(8);
  board.place(13, 1, WOODEN_CRATE_BLOCK_TYPE);
  expect(loadCrate(board)).toMatchObject({ targetType: THIRD, col: 1 });
  expect(column(1)).toEqual([WOODEN_CRATE_BLOCK_TYPE, FIRST, SECOND]);
});

// Columns 0 to 2 send the first piece to the right edge, 7 on this board; from column 3 on it goes
// to 0.
test.each([
  [2, 7],
  [3, 0],
])('with a gear in column %i the first piece goes out of the way, to column %i', (col, openingCol) => {
  const { board, column } = midgame(8);
  board.place(13, col, STEAMPUNK_GEAR_BLOCK_TYPE);
  expect(layGear(board)).toMatchObject({ targetType: FIRST, col: col + 1, openingType: THIRD, openingCol });
  // Only the gear's load and the single block beside it remain, which leaves room for the target
  // piece next to the load.
  expect([column(col), column(col + 1)]).toEqual([[STEAMPUNK_GEAR_BLOCK_TYPE, FIRST], [SECOND]]);
});

// The preferred offset is cut to 7. Without any hole it stays; holes in levels 2 and 5 give index
// 1, the first of them; with one in level 8 it stays again.
test.each([
  [[], 7],
  [[2, 5], 1],
  [[2, 8], 7],
])('with black holes in the levels %j the scene plays the level at %i', (withHole, offset) => {
  const levels = [1, 2, 3, 4, 5, 6, 7, 8].map((id) => ({ id }));
  const cells = Object.fromEntries(withHole.map((id) => [`8:${id}`, { '9,3': BLACK_HOLE_BLOCK_TYPE }]));
  expect(preferredLevelOffset({ id: 8, levels }, SCENE.blackHole, cells)).toBe(offset);
});
