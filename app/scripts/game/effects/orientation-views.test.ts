/*
 * Exercises three views on boards that are drawn as text: the one for the notch and the landing
 * guide, the one for a gear's light, and the one that shakes like blocks at different angles.
 * `orientationGame` joins a real board bench, rotation policy and orientation view, and gives the
 * blocks named textures, so that a test can read from a face which picture it shows. The shaking
 * tests build a plainer scene of their own, since they look at positions and not at faces. A
 * one-line drawing fills row 13, the lowest, and a second line pushes the first up to row 12.
 */
import { Mesh, MeshBasicMaterial, Object3D, PlaneGeometry, Texture } from 'three';
import { describe, expect, it } from 'vitest';
import { slotX, slotY } from '../../rules/slot-center';
import { createGearRotationPolicy } from '../blocks/gear/rotation-policy';
import { drawnCell } from '../board/board-drawing.fixture';
import { normalizedRotation } from '../board/board-interaction';
import { type DrawnBenchOptions, drawnBench } from '../board/drawn.fixture';
import type { BoardCell, SceneObject } from '../board/types';
import { blockLook } from '../render/block-look';
import { createBlockTextureCaches, type TextureSlot } from '../render/textures/block-texture-caches';
import { createCanvasMakerDouble } from '../render/textures/canvas.fixture';
import { createGearActivityView } from './obstacles/gear-activity-view';
import { createGearOrientationView } from './obstacles/gear-orientation-view';
import { createOrientationMismatchView } from './orientation-mismatch-view';

const nothing = (): void => {};

/**
 * The face has to be both a child of the block and its `blockFrontMesh`, because the view finds it
 * through the look and the tests find the glow as a child of it.
 */
function addFace(obj: SceneObject): void {
  const face = new Mesh(new PlaneGeometry(), new MeshBasicMaterial());
  obj.add(face);
  blockLook(obj).blockFrontMesh = face;
}

/** Blocks with faces whose pictures tell what they show, and a piece over the middle column. */
function orientationGame(drawing: string, options: DrawnBenchOptions = {}) {
  const bench = drawnBench(drawing, { col: 1, ...options });
  const { gameBoard, collision } = bench;
  const grid = () => gameBoard.grid;
  const current = () => gameBoard.current;
  const textures = createBlockTextureCaches(60);
  const named = (list: TextureSlot[], name: string) => {
    // The types get separate textures under a shared name, so an expectation tells the kind of
    // picture and not the block type.
    for (let type = 0; type < 21; type++) list[type] = Object.assign(new Texture(), { name });
  };
  named(textures.blockTextures as TextureSlot[], 'plain');
  named(textures.blockOrientationTextures as TextureSlot[], 'notch');
  named(textures.blockLuckyTextures as TextureSlot[], 'lucky');
  named(textures.blockOrientationLuckyTextures as TextureSlot[], 'lucky notch');

  const shared = { grid, current, running: () => true, normalizedRotation };
  const policy = createGearRotationPolicy({
    ...shared,
    ghost: () => null,
    outboundInvasion: () => null,
    sendInvasionControl: () => false,
    frontMesh: () => null,
    setIndicator: nothing,
    notchEligible: () => false,
    cancelAnimations: nothing,
    addAnimation: nothing,
    setVisualRotation: nothing,
    playSound: nothing,
  });
  const view = createGearOrientationView({
    ...textures,
    document: createCanvasMakerDouble(),
    planeGeometry: new PlaneGeometry(),
    textureFromCanvas: () => new Texture(),
    getGrid: grid,
    getRows: () => 14,
    getCols: () => grid()[0].length,
    getCurrent: current,
    isRunning: shared.running,
    isStandardBlockCell: policy.isStandardCell,
    isGearOrientableCell: policy.isOrientableCell,
    normalizedBlockRotation: normalizedRotation,
    levelUsesManualGearRotation: policy.levelUsesManualRotation,
    cellBlocksCurrentAt: collision.cellBlocksCurrentAt,
    calcGhostRow: collision.ghostRow,
  });
  // Faces are added after the view is made but before any update runs. Empty slots, and a missing
  // piece, are passed over.
  for (const cell of [...grid().flat(), current()]) if (cell) addFace(cell.obj);
  // Gives undefined for a face without a picture, which is how a block that the view leaves alone
  // shows up.
  const shown = (obj: SceneObject) =>
    ((view.frontMesh({ obj }) as Mesh).material as MeshBasicMaterial).map?.name;
  return { ...bench, view, shown, cellAt: (row: number, col: number) => grid()[row][col] as BoardCell };
}

describe('the notch of a turned block', () => {
  it('shows on standard blocks that are turned, and in green on lucky ones', () => {
    const { view, shown, cellAt } = orientationGame('a> b b> S>\n* * = =');
    // The glow must be set before the update, which picks between the plain and the green
    // pictures.
    blockLook(cellAt(12, 2).obj).luckyGlow = true;
    view.updateIndicators();
    expect([0, 1, 2, 3].map((col) => shown(cellAt(12, col).obj))).toEqual([
      'notch',
      'plain',
      'lucky notch',
      undefined,
    ]);
    // The green picture covers the usual one, which is kept here for the time after the glow: for
    // a turned block that is the notch, not the plain face.
    expect(blockLook(cellAt(12, 2).obj).luckyOriginalMap?.name).toBe('notch');
    // The mark does not depend on the notch. The unturned block in column 1 lies over a gear and
    // has it, while the turned one in column 2 lies over `=` and has not.
    expect([0, 1, 2].map((col) => cellAt(12, col)._gearOrientationMarked)).toEqual([true, true, undefined]);
  });
});

describe('the landing guide', () => {
  /** `+` for a green glow, `-` for an amber one: of the piece, then of the blocks in reading order. */
  function glows(drawing: string, piece: string): string {
    const { view, gameBoard } = orientationGame(drawing, { piece });
    view.updateGuide(0, 0);
    // The piece comes first and empty slots drop out, so the text has one sign more than the board
    // has blocks. A dot stands for a block without a glow.
    const blocks = [gameBoard.current, ...gameBoard.grid.flat()].filter(Boolean);
    return blocks
      .map((block) => view.entries().find(({ cell }) => cell === block))
      .map((entry) => (entry ? (entry.aligned ? '+' : '-') : '.'))
      .join('');
  }

  // In `a> . av` the piece lands between two blocks of its type. The left one has its angle and
  // the right one has not, which gives `++-`: one match is enough to turn the piece green. An
  // unturned block gets no glow itself, as `-.` and `.-` show.
  it.each([
    ['. a> .', 'a>', '++'],
    ['. av .', 'a>', '--'],
    ['. a .', 'a>', '-.'],
    ['. a> .', 'a', '.-'],
    ['a> . av', 'a>', '++-'],
    ['. b> .', 'a>', '..'],
    ['. a .', 'a', '..'],
    ['= a> .\n. . .', 'S>', '...'],
  ])('on %s for %s: %s', (drawing, piece, expected) => {
    expect(glows(drawing, piece)).toBe(expected);
  });

  it('pulses, is made anew only when it changes, and goes with the piece', () => {
    const { view, gameBoard, cellAt } = orientationGame('. a> .', { piece: 'a>' });
    // A quarter of 1.05 is the bright end of the pulse, with opacity 1, and three quarters is the
    // dim end, with 0.52.
    view.updateGuide(0, 1.05 / 4);
    const [entry] = view.entries();
    expect(entry.mesh.material.opacity).toBeCloseTo(1);
    view.updateGuide(0, (1.05 * 3) / 4);
    // The opacity is read from the mesh of the first call, so it can reach 0.52 only if that mesh
    // was kept and changed.
    expect([view.entries()[0], entry.mesh.material.opacity]).toEqual([entry, expect.closeTo(0.52)]);
    // Without a piece the list must be empty, and the meshes must also have left the faces, or the
    // glow would stay on the block.
    gameBoard.current = null;
    view.updateGuide(0, 1);
    expect([view.entries(), entry.mesh.parent]).toEqual([[], null]);
    expect(view.frontMesh(cellAt(13, 1))?.children).toEqual([]);
  });
});

it('the light of a gear is on while a loose block really rests on it', () => {
  const { gameBoard, cellAt } = orientationGame('a a = .\n* * * *');
  const synced: BoardCell[] = [];
  const state = { turning: false, blocked: false };
  const view = createGearActivityView({
    getGrid: () => gameBoard.grid,
    isRotationActive: () => state.turning,
    rotationBlocked: () => state.blocked,
    syncTexture: (gear) => void synced.push(gear),
  });
  const lights = () => {
    view.update();
    return [0, 1, 2, 3].map((col) => Number(cellAt(13, col)._gearActive ?? false)).join('');
  };
  // Lifts the second block slightly off its gear, so at rest it does not count as lying there.
  // Column 2 holds `=`, which is not loose, and column 3 is empty, which leaves `1000`.
  cellAt(12, 1).obj.position.y += 0.05;
  // Both updates run before the length is read. One sync after two updates shows that an unchanged
  // light is not drawn again.
  expect([lights(), lights(), synced.length]).toEqual(['1000', '1000', 1]);
  // During a turn the lifted block counts too, hence `1100`. A blocked rotation then puts out all
  // the lights, even though the turn is still on.
  state.turning = true;
  expect(lights()).toBe('1100');
  state.blocked = true;
  expect(lights()).toBe('0000');
});

describe('like blocks at different angles', () => {
  function shakenGame(drawing: string) {
    const { gameBoard } = drawnBench(drawing);
    const scene = new Object3D();
    const cells = gameBoard.grid.flat().filter((cell) => cell !== null);
    for (const { obj } of cells) scene.add(obj);
    const view = createOrientationMismatchView({
      getCell: (row, col) => gameBoard.grid[row]?.[col],
      cellPos: (row, col) => ({ x: slotX(col, 3), y: slotY(row) }),
    });
    return { view, cells, gameBoard };
  }
  const group = [0, 1, 2].map((col) => ({ row: 13, col }));

  it('shake after a landing that linked nothing, and stand still again', () => {
    const { view, cells, gameBoard } = shakenGame('a a> a');
    const places = () => cells.map(({ obj }) => [obj.position.x, obj.rotation.z]);
    const before = places();
    // Here the first lookup finds a linked group, so there is nothing to shake. Below it finds
    // none while the second still finds the three blocks, and the shake starts.
    expect(
      view.trigger(
        13,
        1,
        () => group,
        () => group,
      ),
    ).toBe(false);
    expect(
      view.trigger(
        13,
        1,
        () => null,
        () => group,
      ),
    ).toBe(true);
    view.update(0.11);
    expect(places().every(([x], at) => x !== before[at][0])).toBe(true);
    // Another block takes the slot in the middle of the shake. `cells` still holds the old one, so
    // the last check compares just the first two places.
    gameBoard.grid[13][2] = drawnCell('b');
    const [left] = places();
    expect(Math.abs(left[0] - before[0][0])).toBeLessThanOrEqual(0.055);
    // By now 0.31 has passed in all, the shake is over, and the blocks must be back exactly where
    // they began.
    view.update(0.2);
    expect([places().slice(0, 2), view.snapshot()]).toEqual([before.slice(0, 2), []]);
  });
});
