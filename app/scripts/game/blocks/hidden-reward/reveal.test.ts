/*
 * Destroys containers on small drawn boards and checks what the reveal session leaves behind: the
 * content in the grid, the call to `onDestroyed`, and whether blocks above stay put. `reveal`
 * wires the session to the drawn grid, so a test can read the result straight from it.
 */
import { Object3D } from 'three';
import { expect, it, vi } from 'vitest';
import { GOLDBAG_TYPE } from '../../../rules/block-table';
import { slotX, slotY } from '../../../rules/slot-center';
import { drawnBoard, expectBoard } from '../../board/board-drawing.fixture';
import { compactBoardGravity } from '../../board/gravity/gravity';
import { createHiddenRewardRevealSession, type HiddenRewardRevealDeps } from './reveal';

function reveal(drawing: string, overrides: Partial<HiddenRewardRevealDeps> = {}) {
  const grid = drawnBoard(drawing);
  const onDestroyed = vi.fn();
  const session = createHiddenRewardRevealSession({
    onDestroyed,
    potionAvailable: () => true,
    gogglesAvailable: () => true,
    isUnlimitedTime: (timeMs) => !timeMs,
    levelTimeMs: () => 60000,
    createBlock: () => new Object3D(),
    cellPos: (row, col) => ({ x: slotX(col, 1), y: slotY(row) }),
    addToScene: () => {},
    setCell(row, col, cell) {
      grid[row][col] = cell;
    },
    getCell: (row, col) => grid[row]?.[col],
    ...overrides,
  });
  // The drawing's last line is row 13, the bottom one, and the container stands there.
  return { grid, onDestroyed, session, cell: grid[13][0]! };
}

it('leaves the content of a container in its place', () => {
  const { grid, session, cell } = reveal('#(Gb)');
  expect(session.reveal(13, 0, cell)).toBe(true);
  expect(grid[13][0]).toMatchObject({ type: GOLDBAG_TYPE, kind: 'block', _freshHiddenReward: true });
  expect(grid[13][0]?.obj.position.y).toBe(slotY(13));
});

it.each<[string, string, Partial<HiddenRewardRevealDeps>]>([
  ['an empty container', '#()', {}],
  ['steel', '=', {}],
  ['a potion where there are none', 'W(Po)', { potionAvailable: () => false }],
  ['goggles in a level without secrets', 'W(Gg)', { gogglesAvailable: () => false }],
  ['an hourglass without a time limit', 'W(H3)', { levelTimeMs: () => null }],
])('reveals nothing for %s, but counts the destruction', (_, drawing, overrides) => {
  const { session, cell, onDestroyed } = reveal(drawing, overrides);
  // False means that no content appeared; the destruction is reported all the same.
  expect(session.reveal(13, 0, cell)).toBe(false);
  expect(onDestroyed).toHaveBeenCalledWith(cell);
});

it('earns nothing for a passive destruction, and trusts the caller about containers', () => {
  const { session, cell, onDestroyed } = reveal('#(Gb)');
  expect(session.reveal(13, 0, cell, false, { passive: true })).toBe(false);
  expect(onDestroyed).not.toHaveBeenCalled();
});

it('keeps a designed block above where it was', () => {
  const { grid, session, cell } = reveal('a!\n#(Gb)');
  // `slice` copies the list of rows but not the cells, so the marks reach the board itself.
  for (const [authored] of grid.slice(12)) authored!._authoredLevelCell = true;
  session.reveal(13, 0, cell);
  // Emptying the revealed cell opens a gap under the designed block, which gravity would otherwise
  // close.
  grid[13][0] = null;
  compactBoardGravity({ grid, rows: 14, cols: 1 });
  expectBoard(grid, 'a-\n.');
});
