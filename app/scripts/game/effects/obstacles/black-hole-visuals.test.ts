/*
 * Checks the black hole's look without a renderer: a six by six board, a canvas double and a real
 * scene stand in for the game. Most cases share one setup and step time through its play helper,
 * which calls update with the hole's state. Expectations read the picture's scale and position,
 * the shift of a block's face, and the number of scene children, where a ribbon shows up as one
 * extra child.
 */
import { Mesh, MeshBasicMaterial, type Object3D, PlaneGeometry, Scene } from 'three';
import { describe, expect, it } from 'vitest';
import { BLACK_HOLE_BLOCK_TYPE } from '../../../rules/block-table';
import { blackHoleSquare } from '../../blocks/black-hole/bounds';
import type { BlackHoleState } from '../../blocks/black-hole/plan';
import type { BoardCell, Grid } from '../../board/types';
import { blockLook } from '../../render/block-look';
import { createCanvasMakerDouble } from '../../render/textures/canvas.fixture';
import { getBlackHoleArt } from './black-hole-art';
import {
  type BlackHoleLook,
  blackHoleGrowthScale,
  blackHoleTugAmount,
  createBlackHoleVisuals,
} from './black-hole-visuals';

const ROWS = 6;
const COLS = 6;
const cellPos = (row: number, col: number) => ({ x: col, y: -row });

/** A hole of size 1 at (2, 2) and a block below it at (3, 2). */
function setup() {
  const scene = new Scene();
  const removed: Object3D[] = [];
  // Positions map one cell to one unit with y falling by row, so an offset in these tests can be
  // read directly as a fraction of a cell.
  const visuals = createBlackHoleVisuals({
    document: createCanvasMakerDouble(),
    scene,
    cellPos,
    // Detaches and records, so a test can tell that a flight has ended and which object it
    // removed.
    removeSceneObject(obj) {
      obj.removeFromParent();
      removed.push(obj);
    },
    depthCardY: () => 0.05,
    boardSize: () => ({ rows: ROWS, cols: COLS }),
  });
  const grid: Grid = Array.from({ length: ROWS }, () => new Array(COLS).fill(null));
  const put = (row: number, col: number, cell: BoardCell) => {
    cell.obj.position.set(col, -row, 0);
    scene.add(cell.obj);
    grid[row][col] = cell;
    return cell;
  };
  // createGroup already asks for the board size, so the visuals are clipped to the board before
  // the first update.
  const core = put(2, 2, { kind: 'black_hole', fixed: true, obj: visuals.createGroup() });
  const face = new Mesh(new PlaneGeometry(), new MeshBasicMaterial());
  const block = put(3, 2, { type: 0, obj: new Mesh() });
  block.obj.add(face);
  // With a front mesh registered, the tug shifts that mesh alone. This lets the tests tell a moved
  // face from a moved block.
  blockLook(block.obj).blockFrontMesh = face;
  const state: BlackHoleState = {
    row: 2,
    col: 2,
    size: 1,
    absorbed: 0,
    elapsedMs: 0,
    bounds: blackHoleSquare(2, 2, 1),
  };
  // The same state object is passed on each call, so a change a test makes to it counts from the
  // next step. Only the visuals' clock advances here; state.elapsedMs stays as the test sets it.
  const play = (ms: number) => visuals.update(ms / 1000, [[core, state]], grid, ROWS, COLS);
  const { visual } = core.obj.userData.blackHoleVisual as BlackHoleLook;
  return { scene, removed, visuals, grid, core, block, face, state, play, visual };
}

it('the picture is drawn once for each document', () => {
  const document = createCanvasMakerDouble();
  expect(getBlackHoleArt(document)).toBe(getBlackHoleArt(document));
  expect(document.canvases).toHaveLength(3);
  expect(new Set(Object.values(getBlackHoleArt(document).urls)).size).toBe(3);
});

it('the tug grows in the last seconds before a pulse', () => {
  // Samples 320 moments 10 ms apart, which is 3200 ms or one full swing, so the peak is found
  // whatever phase row 3 and column 4 add.
  const largest = (holeElapsedMs: number) =>
    Math.max(...Array.from({ length: 320 }, (_, at) => blackHoleTugAmount(at * 10, 3, 4, holeElapsedMs)));
  // At 29000 four fifths of the ramp have passed: 0.025 + 0.1 * 0.8 = 0.105.
  expect([24000, 29000, 30000].map((ms) => Number(largest(ms).toFixed(3)))).toEqual([0.025, 0.105, 0.125]);
});

describe('the view of a black hole', () => {
  it('carries its type', () => {
    expect(blockLook(setup().core.obj).typeIdx).toBe(BLACK_HOLE_BLOCK_TYPE);
  });

  it('slides onto its new square while it grows a little too far and back', () => {
    const { visuals, core, state, play, visual } = setup();
    const next = blackHoleSquare(2, 2, 2);
    visuals.grow(core, state.bounds, next);
    // The state has to take the new square before the next step, or update would snap the picture
    // back to the old one.
    Object.assign(state, { size: 2, bounds: next });
    play(390);
    // 390 of 500 ms is progress 0.78, the peak: 2 + (2 - 1) * 0.08 = 2.08.
    expect(visual.scale.x).toBeCloseTo(2.08);
    play(110);
    expect([visual.scale.x, visual.position.x, visual.position.y]).toEqual([2, 0.5, -0.5]);
    // Shrinking overshoots downwards: 1 + (1 - 2) * 0.08 = 0.92.
    expect(blackHoleGrowthScale(2, 1, 0.78)).toBeCloseTo(0.92);
  });

  it('stands on its square after a resumed game or a turned board, without being told', () => {
    const { state, play, visual } = setup();
    Object.assign(state, { size: 2, bounds: blackHoleSquare(2, 2, 2) });
    play(16);
    expect([visual.scale.x, visual.position.x, visual.position.y]).toEqual([2, 0.5, -0.5]);
    // Rows and columns 1 to 2 have their middle at (1.5, -1.5), while the core stays at (2, -2),
    // hence the offsets -0.5 and 0.5.
    state.bounds = blackHoleSquare(1, 1, 2);
    play(16);
    expect([visual.position.x, visual.position.y]).toEqual([-0.5, 0.5]);
  });

  it('pulls at its neighbours without moving them, and lets go of what has left', () => {
    const { scene, visuals, grid, block, face, state, play } = setup();
    state.elapsedMs = 29000;
    play(1000);
    expect(face.position.y).toBeGreaterThan(0.02);
    expect(block.obj.position.y).toBe(-3);
    // Core, block and one ribbon.
    expect(scene.children).toHaveLength(3);
    grid[3][2] = null;
    play(16);
    expect(face.position.y).toBe(0);
    expect(scene.children).toHaveLength(2);
    grid[3][2] = block;
    play(1000);
    visuals.clear();
    expect([face.position.y, scene.children.length]).toEqual([0, 2]);
  });

  it('leaves a block alone that is still on its way to its slot', () => {
    const { scene, block, face, play } = setup();
    // Three units above its slot is beyond the reach of half a cell, so neither tug nor ribbon may
    // appear.
    block.obj.position.y += 3;
    play(1000);
    expect([face.position.y, scene.children.length]).toEqual([0, 2]);
    block.obj.position.y -= 3;
    play(16);
    expect(scene.children).toHaveLength(3);
  });

  it('flies a swallowed cell into the middle and removes it there', () => {
    const { visuals, grid, block, face, play, removed, state } = setup();
    play(1000);
    grid[3][2] = null;
    visuals.absorb(block, visuals.centerFor(state.bounds));
    // The face is back at rest as soon as absorb returns, before any further step.
    expect(face.position.y).toBe(0);
    play(500);
    expect(removed).toEqual([]);
    // At 500 of 520 ms the eased way is about 0.996, so the block is nearly at the middle but not
    // yet removed.
    expect(block.obj.position.y).toBeCloseTo(-2, 1);
    play(20);
    expect(removed).toEqual([block.obj]);
  });
});
