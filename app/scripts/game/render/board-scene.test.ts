/*
 * Tests the way from a board cell to a pixel on the stage: cell positions, the shift of the depth
 * card, the grid, the camera and the projection. The geometry runs on real three.js objects
 * without a renderer, and page elements are replaced by objects that only report a rectangle. Most
 * boards here are 14 rows high, so half the height is 7 and the rows' centres run from 6.5 down to
 * -6.5.
 */
import { type Line, type Mesh, Scene, Vector3 } from 'three';
import { describe, expect, it } from 'vitest';
import { blockLook } from './block-look';
import { createBlockSceneBench } from './block-scene.fixture';
import {
  applyBlockPositionTilt,
  BLOCK_DEPTH_SHIFT,
  blockCellPosition,
  setBlockVisualRotation,
} from './board-geometry';
import { createBoardGridVisuals } from './board-grid-visuals';
import { createGameplayCameraSession } from './gameplay-camera';
import { createStageProjection } from './stage-projection';

describe('cells in the scene', () => {
  it.each([
    [8, 0, 0, -3.5, 6.5],
    [8, 13, 7, 3.5, -6.5],
    [3, 0, 1, 0, 6.5],
    [12, 0, 11, 5.5, 6.5],
  ])('%i columns: row %i, column %i', (cols, row, col, x, y) => {
    // For 8 columns, row 13 and column 7 this is x = 7 - 4 + 0.5 = 3.5 and y = 7 - 13 - 0.5 =
    // -6.5. With 3 columns the half width is 1.5, which puts the middle column exactly on 0.
    expect(blockCellPosition(row, col, cols / 2, 7)).toEqual(new Vector3(x, y, 0));
  });
});

describe('the depth card', () => {
  it('looks out below the face up high and above it down low', () => {
    const block = createBlockSceneBench().visuals.createBlockGroup(0);
    const card = blockLook(block).depthCard!;
    // The shift is -(y / 7) × 0.14, so y = 3.5 gives -0.07 and y = -6.5 gives 0.13.
    for (const [y, shift] of [
      [0, 0],
      [3.5, -0.07],
      [-6.5, 0.13],
    ] as const) {
      block.position.y = y;
      applyBlockPositionTilt(block, 7, BLOCK_DEPTH_SHIFT);
      expect(card.position.y).toBeCloseTo(shift);
    }
  });

  it('turns with the face and stays turned', () => {
    const block = createBlockSceneBench().visuals.createBlockGroup(0);
    const { blockFrontMesh, depthCard } = blockLook(block);
    setBlockVisualRotation(block, blockFrontMesh, Math.PI / 2, 7, BLOCK_DEPTH_SHIFT);
    // A stray tilt of the group must be wiped by the next call, while the card keeps its quarter
    // turn because the angle is read back from the face.
    block.rotation.x = 0.3;
    applyBlockPositionTilt(block, 7, BLOCK_DEPTH_SHIFT);
    expect(depthCard!.rotation.z).toBeCloseTo(Math.PI / 2);
    expect([block.rotation.x, block.rotation.z]).toEqual([0, 0]);
  });
});

describe('the board’s grid', () => {
  // `dimensions` hands out this same `board` object, so a test can change it and call `rebuild` to
  // get a grid of another size.
  function bench(board = { HW: 4, HH: 7, COLS: 8, ROWS: 14 }) {
    const scene = new Scene();
    const grid = createBoardGridVisuals({
      scene,
      dimensions: () => board,
      backgroundColor: 0x050507,
      backgroundAlpha: 0.72,
      gridAlpha: 0.045,
      edgeAlpha: 0.1,
    });
    grid.rebuild();
    // The children come in the order they are added: background, column lines, row lines, border.
    const opacities = () =>
      grid.group.children.map((child) => ((child as Mesh).material as { opacity: number }).opacity);
    // Two points in a row make one segment, so the distance within each pair is a line's length.
    const lineLengths = (child: number) => {
      const points = (grid.group.children[child] as Line).geometry.getAttribute('position');
      const at = (index: number) => new Vector3().fromBufferAttribute(points, index);
      return Array.from({ length: points.count / 2 }, (_, i) => at(2 * i).distanceTo(at(2 * i + 1)));
    };
    return { scene, grid, board, opacities, lineLengths };
  }

  it('follows the width of the board', () => {
    const { grid, board, lineLengths } = bench();
    Object.assign(board, { HW: 5, COLS: 10 });
    grid.rebuild();
    // Ten columns need 11 upright lines of length 14, and 14 rows need 15 level lines of length
    // 10. The border follows as top, left, right, bottom.
    expect(lineLengths(1)).toEqual(new Array(11).fill(14));
    expect(lineLengths(2)).toEqual(new Array(15).fill(10));
    expect(lineLengths(3)).toEqual([10, 14, 14, 10]);
  });

  it('fades as a whole, also over a rebuild', () => {
    const { grid, opacities } = bench();
    const normal = [0.72, 0.045, 0.045, 0.1];
    // Factors are held between 0 and 1, so 2 counts as 1, and NaN further down counts as 0.
    grid.setOpacity(2);
    expect(opacities()).toEqual(normal);
    grid.setOpacity(0.5);
    grid.rebuild();
    expect(opacities()).toEqual(normal.map((opacity) => opacity / 2));
    grid.setOpacity(Number.NaN);
    expect(opacities()).toEqual([0, 0, 0, 0]);
  });

  it('leaves nothing in the scene', () => {
    const { scene, grid } = bench();
    grid.releaseGpuResources();
    // Freeing the GPU copies keeps all four objects; only `release` empties the group and takes it
    // out of the scene.
    expect(grid.group.children).toHaveLength(4);
    grid.release();
    expect(scene.children).toEqual([]);
    expect(grid.group.children).toEqual([]);
  });
});

describe('from the scene to the stage', () => {
  const rect = (left: number, top: number, width: number, height: number) => ({
    getBoundingClientRect: () => ({ left, top, width, height, right: left + width, bottom: top + height }),
  });

  it('keeps the vertical scale whatever the canvas’s width', () => {
    const session = createGameplayCameraSession({ height: 14.5 });
    expect(session.camera).toBeNull();
    const camera = session.build({ w: 600, h: 780 });
    expect([camera.top, camera.right]).toEqual([7.25, expect.closeTo((7.25 * 600) / 780)]);
    // A resize must change the existing camera and not make a new one, as others may hold on to
    // it. The height stays at 14.5 units, and only the sides move.
    expect(session.build({ w: 780, h: 780 })).toBe(camera);
    expect([camera.top, camera.right]).toEqual([7.25, 7.25]);
  });

  it('finds the pixel over a point of the board', () => {
    const session = createGameplayCameraSession({ height: 14.5 });
    // Both elements start out absent and are looked up through functions, so the test can let them
    // appear one after the other.
    const page = { stage: null as unknown, canvas: null as unknown };
    const projection = createStageProjection({
      document: { getElementById: () => page.canvas as HTMLElement | null },
      stage: () => page.stage as HTMLElement | null,
      camera: () => session.camera,
      rectToBodyRect: (body) => body,
    });
    expect(projection.pointFromWorld(1, 1)).toEqual({ x: 0, y: 0 });
    page.stage = rect(10, 20, 1920, 1080);
    // With a stage but no canvas the answer is the middle of the stage, whatever the point.
    expect(projection.pointFromWorld(1, 1)).toEqual({ x: 960, y: 540 });
    page.canvas = rect(110, 70, 1450, 1450);
    // Without a camera it is the middle of the canvas measured from the stage's corner: 110 + 725
    // - 10 = 825 and 70 + 725 - 20 = 775.
    expect(projection.pointFromWorld(1, 1)).toEqual({ x: 825, y: 775 });
    session.build({ w: 1450, h: 1450 });
    const { x, y } = projection.pointFromWorld(-3.5, 6.5);
    // 1450 pixels for 14.5 units make 100 pixels a unit. From the middle that is 825 - 350 = 475
    // across and 775 - 650 = 125 down, since y points up in the scene and down on the page.
    expect([x, y]).toEqual([expect.closeTo(475), expect.closeTo(125)]);
  });
});
