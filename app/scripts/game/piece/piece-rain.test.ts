/*
 * Tests the rain's wiring without running a rain: `rainOver` passes in a stub factory that keeps
 * the settings it is given, and each test calls those settings by hand. The board and its falling
 * piece come from the real bench, so a landing can be checked in the grid and on the piece itself.
 */
import { Object3D } from 'three';
import { expect, it } from 'vitest';
import { slotY } from '../../rules/slot-center';
import type { ObstacleRain, ObstacleRainSettings } from './obstacle-rain-types';
import { pieceBench } from './piece.fixture';
import { createPieceRainRuntime } from './piece-rain';

function rainOver(drawing: string, row: number) {
  const bench = pieceBench(drawing, { piece: 'h', col: 1, row });
  const foreground: boolean[] = [];
  // Filled while `createPieceRainRuntime` runs, because that calls the factory at once; the `!`
  // tells the compiler so.
  let settings!: ObstacleRainSettings;
  createPieceRainRuntime({
    createObstacleRain(given) {
      settings = given;
      return {} as ObstacleRain;
    },
    grid: () => bench.rules.gameBoard.grid,
    cols: () => 3,
    current: () => bench.rules.gameBoard.current,
    currentTouchedCols: bench.currentTouchedCols,
    obstacleTypes: () => [0, 1],
    createBlockGroup: () => new Object3D(),
    addToScene: () => {},
    removeSceneObject: () => {},
    cellPos: () => ({ x: 0, y: 0 }),
    applyPosTilt: () => {},
    setPortalTravelerForeground: (_obj, active) => void foreground.push(active),
    invalidateBotPlan: () => {},
  });
  return { bench, settings, foreground };
}

it('keeps the column of the piece clear, and makes ordinary blocks', () => {
  const { bench, settings } = rainOver('. . .', 5);
  expect(settings.blockedCols()).toEqual([1]);
  const obj = settings.createVisual(1);
  // The block lands in column 0 while the piece touches only column 1, so the piece must keep row
  // 5.
  settings.landVisual(1, obj, 13, 0);
  expect(bench.rules.gameBoard.grid[13][0]).toEqual({
    type: 1,
    kind: 'block',
    obj,
    gravity: true,
    _dropped: true,
  });
  expect([bench.piece.row, obj.userData.typeIdx]).toEqual([5, 1]);
});

it('lifts the piece out of the slot that a block takes, and out of a portal’s pull', () => {
  const { bench, settings, foreground } = rainOver('. . .', 13);
  const { piece } = bench;
  Object.assign(piece, { lockTimer: 0.2, portalAnim: {} });
  // The piece is in this very slot, row 13 of column 1, so it must go up to row 12 with its lock
  // timer back at zero.
  settings.landVisual(0, new Object3D(), 13, 1);
  expect(piece).toMatchObject({ row: 12, vy: slotY(12), lockTimer: 0, portalAnim: null });
  expect([piece.obj.position.y, foreground]).toEqual([slotY(12), [false]]);
});
