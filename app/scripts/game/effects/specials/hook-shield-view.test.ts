/*
 * Exercises the bubbles and the steal contours on real three.js objects, counting children and
 * reading scales instead of looking at pixels. Times are passed in as plain numbers, so each pulse
 * or squash can be checked at an exact moment.
 */
import { type Mesh, Scene } from 'three';
import { expect, it } from 'vitest';
import { HOOK_TYPE } from '../../../rules/block-table';
import type { Grid } from '../../board/types';
import { blockLook } from '../../render/block-look';
import { createBlockSceneBench } from '../../render/block-scene.fixture';
import { createCanvasMakerDouble } from '../../render/textures/canvas.fixture';
import { createHookShieldView } from './hook-shield-view';

/**
 * Builds one row of four cells with hooks at both ends, all of them already in the scene; a theft
 * test needs that, because objects without a parent lose their contours on sync.
 */
function setup() {
  const { visuals } = createBlockSceneBench();
  const scene = new Scene();
  const view = createHookShieldView({ document: createCanvasMakerDouble(), getScene: () => scene });
  const cells = [HOOK_TYPE, 2, 3, HOOK_TYPE].map((type) => ({ type, obj: visuals.createBlockGroup(type) }));
  scene.add(...cells.map(({ obj }) => obj));
  const grid: Grid = [cells];
  const sync = (now: number, active = false) => view.sync({ active, current: null, grid, now });
  const face = (index: number) => blockLook(cells[index].obj).blockFrontMesh as Mesh;
  return { scene, view, sync, face, objects: cells.map(({ obj }) => obj) };
}

// The four blocks come first among the scene's children, so bubbles start at index 4. Both breathe
// alike, which leaves only the pulse in the difference: 0.2 at once, nothing after 520 ms.
it('every protected hook has a bubble, which swells when it holds off a theft', () => {
  const { scene, view, sync, objects } = setup();
  sync(0, true);
  expect([view.ownerCount(), scene.children.length]).toEqual([2, 6]);
  view.pulse(objects[0], 0);
  sync(0, true);
  const [first, second] = scene.children.slice(4);
  expect(first.scale.x - second.scale.x).toBeCloseTo(0.2);
  sync(520, true);
  expect(first.scale.x).toBeCloseTo(second.scale.x);
  sync(600);
  expect([view.ownerCount(), scene.children.length]).toEqual([0, 4]);
});

// Lighting before 'begin' does nothing, and lighting the same tile twice adds one contour. At 125
// ms, a quarter of the 500 ms squash, the sine is 1 and the scale 1 - 0.055 = 0.945.
it('a theft marks the hook and what it has charged, until it ends', () => {
  const { view, sync, face, objects } = setup();
  const [hook, tile, other] = objects;
  const marked = () => [0, 1, 2].map((index) => face(index).children.length);
  view.stageSteal('light', hook, tile, 0, 0);
  expect(marked()).toEqual([0, 0, 0]);
  view.stageSteal('begin', hook, null, 0, 0);
  view.stageSteal('light', hook, tile, 30, 2000);
  view.stageSteal('light', hook, tile, 30, 2000);
  view.stageSteal('light', hook, other, 30, 2000);
  expect(marked()).toEqual([1, 1, 1]);
  view.stageSteal('drain', hook, tile, 30, 2100);
  sync(125);
  expect(marked()).toEqual([1, 0, 1]);
  expect(face(0).scale.x).toBeCloseTo(0.945);
  view.stageSteal('finish', hook, null, 30, 2200);
  expect(marked()).toEqual([0, 0, 0]);
  expect(face(0).scale.x).toBe(1);
});

// No 'finish' or 'cancel' is sent here; the missing parent alone has to end the theft.
it('a hook that has left the scene takes its contours with it', () => {
  const { view, sync, face, objects } = setup();
  view.stageSteal('begin', objects[0], null, 0, 0);
  view.stageSteal('light', objects[0], objects[1], 0, 0);
  objects[0].removeFromParent();
  sync(10);
  expect(face(1).children).toEqual([]);
});
