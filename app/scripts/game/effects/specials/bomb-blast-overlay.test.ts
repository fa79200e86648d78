/*
 * Checks which cells a landing bomb would reach, and how the overlay turns that list into planes.
 * The first tests write the ray counts back as text in the shape of the drawing, so both can be
 * compared by eye. The last one follows the planes of one overlay through moving, hiding,
 * detaching and restoring.
 */
import { Mesh, PlaneGeometry, Scene } from 'three';
import { expect, test } from 'vitest';
import { BOMB_TYPE } from '../../../rules/block-table';
import { drawnBoard } from '../../board/board-drawing.fixture';
import { createBombBlastOverlay } from './bomb-blast-overlay';
import { bombBlastPreviewCells } from './bomb-blast-preview';

const isBombType = (type: unknown) => type === BOMB_TYPE;

/** How many rays reach each cell of the lowest rows. */
function preview(drawing: string, row: number, col: number, radiusBonus = 0): string {
  const grid = drawnBoard(drawing);
  const cols = grid[0].length;
  const shown = grid.map((cells) => cells.map(() => '.'));
  const options = { grid, row, col, rows: 14, cols, isBombType, radiusBonus };
  for (const cell of bombBlastPreviewCells(options)) shown[cell.row][cell.col] = String(cell.hits);
  // Keeps as many of the lowest rows as the drawing has lines, since the grid itself is 14 rows
  // high.
  return shown
    .slice(-drawing.trim().split('\n').length)
    .map((cells) => cells.join(' '))
    .join('\n');
}

// In the L, the bombs at (12, 2) and (13, 1) both touch the landing place (12, 1), and both send a
// ray to (13, 2), hence its 2. The shield takes two rays and stops them, so the block behind it
// stays a dot.
test.each([
  ['no bomb beside it', '. . .\n. a B', 12, 0, 0, '. . .\n. . .'],
  ['a pair', '. . . .\n. a . .\n. B . a\n. . . .', 12, 2, 0, '. . . .\n. 1 1 .\n1 . . 1\n. 1 1 .'],
  ['an L', '. . .\n. . B\n. B .', 12, 1, 0, '. 1 1\n1 . .\n1 . 2'],
  ['a wider blast', '. . . .\n. . . .\n. . . .\nB . . .', 13, 1, 1, '. . . .\n1 1 . .\n2 2 1 .\n. . 2 1'],
  ['a shield', '. . . . .\n. . . . .\n. B . # a', 13, 2, 1, '. 1 1 . .\n1 2 2 1 .\n2 . . 2 .'],
  ['a bomb that the blast reaches', '. . . .\n. . . .\nB . . B', 13, 1, 1, '1 1 . 1\n2 2 2 1\n. . 3 1'],
])('the reach of %s', (_, drawing, row, col, bonus, expected) => {
  expect(preview(drawing, row, col, bonus)).toBe(expected);
});

test('the planes follow the falling bomb and are made only once', () => {
  const scene = new Scene();
  const piece = { type: BOMB_TYPE, col: 1 };
  const grid = drawnBoard('B . . .');
  const overlay = createBombBlastOverlay({
    planeGeometry: new PlaneGeometry(),
    rows: 14,
    cols: () => 4,
    current: () => piece,
    running: () => true,
    isBombType,
    grid: () => grid,
    ghostRow: () => 13,
    radiusBonus: () => 0,
    scene: () => scene,
    cellPos: (row, col) => ({ x: col, y: -row }),
    removeSceneObject: (obj) => void obj.removeFromParent(),
  });
  const lit = () => overlay.objects.filter((plane) => plane.visible).map(({ position: { x, y } }) => [x, y]);

  overlay.update();
  expect(lit()).toEqual([
    [1, -12],
    [2, -13],
    [0, -12],
  ]);
  piece.col = 3;
  overlay.update();
  expect(lit()).toEqual([]);
  piece.col = 1;
  overlay.update();
  expect([lit().length, overlay.objects.length]).toEqual([3, 3]);

  // `detach` swaps the list for a new one, so this one keeps its three planes. The first `release`
  // therefore finds nothing to remove, and the second clears the scene.
  const parked = overlay.objects;
  overlay.detach();
  overlay.release();
  expect(scene.children).toHaveLength(3);
  overlay.restore(parked);
  overlay.release();
  expect(scene.children.filter((child) => child instanceof Mesh)).toEqual([]);
});
