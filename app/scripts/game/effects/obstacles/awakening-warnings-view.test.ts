/*
 * Checks when sleeping skulls and statues open their eyes, using small drawn boards and a fake
 * piece whose height the tests move by hand. The setup wires the view with neutral answers, no
 * shields and no cards, and each test overrides what it is about. Fades are checked through the
 * levels on the cells and the opacity of the overlay.
 */
import { Mesh, MeshBasicMaterial, PlaneGeometry, Texture } from 'three';
import { expect, test } from 'vitest';
import { isSkullLethalVictim } from '../../blocks/skull/lethality';
import { drawnBoard, drawnCell } from '../../board/board-drawing.fixture';
import type { FallingPiece } from '../../piece/types';
import { type AwakeningWarningsDeps, createAwakeningWarningsView } from './awakening-warnings-view';

/** A piece falls in column 0, its lower edge just inside the row above the lowest one. */
function setup(drawing: string, token: string, options: Partial<AwakeningWarningsDeps> = {}) {
  const grid = drawnBoard(drawing);
  // The drawing fills the board from the bottom, so its last line is row 13 and the hazard is the
  // lower left cell.
  const hazard = grid[13][0]!;
  // The view hangs the awakened face on a child mesh that has a texture, so the hazard needs one.
  hazard.obj.add(new Mesh(new PlaneGeometry(), new MeshBasicMaterial({ map: new Texture() })));
  const piece = drawnCell(token) as unknown as FallingPiece;
  // The centre of column 0: with two columns this is -0.5, which the view turns back into 0.
  piece.obj.position.x = 0.5 - grid[0].length / 2;
  const place = { height: -4.51 };
  const view = createAwakeningWarningsView({
    planeGeometry: new PlaneGeometry(),
    getGrid: () => grid,
    getCols: () => grid[0].length,
    getCurrent: () => piece,
    currentY: () => place.height,
    getSkullAwakenedTexture: () => new Texture(),
    getSkullShieldCount: () => 0,
    isSkullShieldRetained: () => false,
    getSkullDeathObject: () => null,
    isSkullLethalVictim,
    getCursedStatueAwakenedTexture: () => new Texture(),
    getHiddenRewardHoleTextures: () => ({}),
    getCentinelCount: () => 0,
    getCursedStatueShield: () => 0,
    cursedStatueCanWake: () => true,
    ...options,
  });
  return { view, grid, hazard, place };
}

test('a skull opens its eyes as soon as the piece reaches the cell above it, and closes them again', () => {
  const { view, hazard, place } = setup('. .\nS a', 'a');
  // Here the lower edge lies exactly on the border of the cell above the skull, which does not
  // count as entering it. One hundredth lower does.
  place.height = -4.5;
  view.updateSkull(0.1);
  expect([hazard._skullAwakenedOpacity, hazard.obj.userData.skullAwakenedOverlay]).toEqual([0, undefined]);
  place.height = -4.51;
  // Half of the 0.3 second fade gives 0.5; the next 0.2 seconds would exceed 1 and are capped.
  view.updateSkull(0.15);
  expect(hazard._skullAwakenedOpacity).toBeCloseTo(0.5);
  view.updateSkull(0.2);
  expect(hazard.obj.userData.skullAwakenedOverlay.material.opacity).toBe(1);
  place.height = 2;
  view.updateSkull(0.3);
  // A closed overlay stays attached at opacity 0 until the board is cleared.
  expect(hazard.obj.userData.skullAwakenedOverlay.material.opacity).toBe(0);
  view.clearBoard();
  expect(hazard.obj.children[0].children).toEqual([]);
  expect(hazard).not.toHaveProperty('_skullAwakenedOpacity');
});

test.each([
  ['an item', 'Po', {}],
  ['a skull that lies alike', 'S', {}],
  ['a shield', 'a', { getSkullShieldCount: () => 1 }],
  ['a shield that is retained', 'a', { isSkullShieldRetained: () => true }],
])('a skull sleeps on below %s', (_, token, options) => {
  expect(setup('. .\nS a', token, options).view.currentSkullTarget()).toBeNull();
});

test('a statue wakes below the piece and below blocks that gravity brings, and stays awake while it curses', () => {
  const { view, grid, hazard } = setup('. a\n& &', 'a');
  const [, other] = grid[13];
  // The piece covers the left statue and this block the right one, so both wake in one update.
  grid[12][1]!._landedByBoardGravity = true;
  view.updateCursedStatue(0.3);
  expect([hazard._curseAwakenedOpacity, other?._curseAwakenedOpacity]).toEqual([1, 1]);

  const shielded = setup('. a\n& &', 'a', { getCursedStatueShield: () => 1 });
  // The shield wins even over a curse that is already running.
  shielded.hazard._curseActive = true;
  shielded.view.updateCursedStatue(0.3);
  expect(shielded.hazard._curseAwakenedOpacity).toBe(0);
});
