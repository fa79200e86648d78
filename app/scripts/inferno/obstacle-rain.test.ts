/*
 * Runs the obstacle rain over a small grid of four rows and checks where blocks land, when they
 * are lost and what a saved record restores. rainOver() supplies the settings, with a grid, a
 * width and blocked columns that a test can change during a fall. Its random source gives 0 unless
 * replaced, so counts and pauses are the smallest and the first column and type are picked. A test
 * starts the rain, ticks it by hand and reads the landings and the visuals still shown.
 */
import { Object3D } from 'three';
import { expect, it } from 'vitest';
import type { BoardCell, Grid } from '../game/board/types';
import type { ObstacleRainSettings } from '../game/piece/obstacle-rain-types';
import { SKULL_TYPE } from '../rules/block-table';
import { createInfernoObstacleRain } from './obstacle-rain';

const ROWS = 4;

function rainOver(cols: number, over: Partial<ObstacleRainSettings> = {}) {
  const grid: Grid = Array.from({ length: ROWS }, () => Array(cols).fill(null));
  const board = { cols, blocked: [] as number[] };
  const shown = new Set<object>();
  const landed: number[][] = [];
  const put = (row: number, col: number, type = 0) => {
    grid[row]![col] = { type, obj: new Object3D() } as BoardCell;
  };
  const rain = createInfernoObstacleRain({
    random: () => 0,
    grid: () => grid,
    rows: ROWS,
    cols: () => board.cols,
    skullType: SKULL_TYPE,
    obstacleTypes: () => [-1, -5],
    blockedCols: () => board.blocked,
    createVisual() {
      const object = new Object3D();
      shown.add(object);
      return object;
    },
    removeVisual: (object) => void shown.delete(object),
    landVisual(type, _object, row, col) {
      // A landed block joins the grid and stays in `shown`, so that set holds both falling and
      // landed visuals.
      landed.push([row, col]);
      put(row, col, type);
    },
    cellPos: (row, col) => ({ x: col, y: -row }),
    applyPosTilt() {},
    ...over,
  });
  return { rain, grid, board, shown, landed, put };
}

it('rains three blocks, one column each, within a second', () => {
  const { rain, landed } = rainOver(5);
  expect(rain.start()).toBe(true);
  expect([rain.pending, rain.falling]).toEqual([3, 0]);
  rain.tick(0.01);
  expect([rain.pending, rain.falling]).toEqual([2, 1]);
  // Blocks set off at 0, 0.2 and 0.4 s and fall for 0.55 s, so they land at 0.55, 0.75 and 0.95 s.
  // At 0.94 s there are two, at 0.96 s three.
  rain.tick(0.93);
  expect(landed).toHaveLength(2);
  rain.tick(0.02);
  expect(landed).toEqual([
    [3, 0],
    [3, 1],
    [3, 2],
  ]);
});

it('keeps away from the piece, from skulls and from full columns', () => {
  const { rain, board, put } = rainOver(3);
  // Each column is ruled out for a reason of its own: the piece, a skull, and a block in the top
  // row.
  board.blocked = [0];
  put(3, 1, SKULL_TYPE);
  put(0, 2);
  expect([rain.canStart(), rain.start()]).toEqual([false, false]);
});

it.each([
  ['lands on what came meanwhile', 3, 0, [[2, 0]]],
  ['vanishes over a skull', 3, SKULL_TYPE, []],
  ['vanishes over a full column', 0, 0, []],
])('%s', (_, row, type, expected) => {
  const { rain, landed, put, shown } = rainOver(1);
  rain.start({ count: 1 });
  rain.tick(0.3);
  // The fall is at 0.3 of its 0.55 s here, so the column was free at the start and changes under
  // way.
  put(row, 0, type);
  rain.tick(0.3);
  expect(landed).toEqual(expected);
  expect(shown.size).toBe(expected.length);
});

it('loses a block whose column has left the board', () => {
  // The high draw picks column 1, the one that goes when the width shrinks to 1.
  const { rain, landed, shown, board } = rainOver(2, { random: () => 0.99 });
  rain.start({ count: 1 });
  rain.tick(0.3);
  board.cols = 1;
  rain.tick(0.3);
  expect([landed, shown.size]).toEqual([[], 0]);
});

it('wastes a block while every safe column waits for another', () => {
  const { rain, landed } = rainOver(2);
  // The third block is due at 0.4 s, but the first lands at 0.55 s, so both columns are still
  // reserved. The block is used up, not put off.
  rain.start({ count: 3 });
  rain.tick(2);
  expect(landed).toHaveLength(2);
});

it.each([
  [0, 1],
  [2.7, 2],
  [50, 6],
  [Number.NaN, 1],
])('asked for %s blocks it sends %s', (count, sent) => {
  const { rain } = rainOver(3);
  rain.start({ count });
  expect(rain.pending).toBe(sent);
});

it('keeps its pace when more is added', () => {
  const { rain } = rainOver(6);
  rain.start({ count: 2 });
  rain.tick(0.05);
  rain.start({ append: true, count: 2 });
  // At 0.05 s one block is falling and 0.15 s of the pause remain. Adding two must not release
  // another at once, so after 0.1 s more three still wait.
  rain.tick(0.1);
  expect([rain.pending, rain.falling]).toEqual([3, 1]);
});

it('goes on from a record and mends what is wrong in it', () => {
  const { rain, shown } = rainOver(3);
  const flight = { type: -1, col: 1, row: 3, elapsed: 0.2, duration: 0.55 };
  rain.restore({
    remaining: 9,
    untilNext: 1,
    falling: [flight, { ...flight, type: 7 }, { ...flight, col: 3 }, { ...flight, row: 1.5 }],
  });
  expect(rain.capture()).toEqual({ remaining: 6, untilNext: 0.4, falling: [flight] });
  const speeds: number[] = [];
  rain.forEachFallingVisual((_object, _type, speed) => speeds.push(speed));
  // From row −2 to row 3 the height is −5, so the speed is about −6.6 units a second, negative
  // because it goes down.
  expect(speeds[0]).toBeCloseTo((-2 * 5 * 0.2) / 0.55 ** 2);
  rain.stop();
  expect([shown.size, rain.pending]).toEqual([0, 0]);
});
