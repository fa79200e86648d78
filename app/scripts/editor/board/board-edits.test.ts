// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { seededRandom } from '../../rules/seeded-random';
import { cellKey, editorGrid, gridCells, isFilled } from '../grid/cells';
import { openGrid } from '../grid/grid.fixture';

/**
 * A shake that was ended with `finish()` no longer reports 'running', so stopped shakes do not
 * count.
 */
const isShaking = (element: Element) =>
  element.getAnimations().some(({ playState }) => playState === 'running');
/**
 * Looks at the cell and its pictures alike, so a shake put on the cell itself would show up here
 * too.
 */
const shakenCells = () =>
  gridCells(editorGrid(document))
    .filter((cell) => [cell, ...cell.children].some(isShaking))
    .map(cellKey);

it('hides rewards in a brick, which keeps its colour, and counts a hidden potion', () => {
  const { put, boards, operations } = openGrid();
  put(13, 0, 'brick', { details: { brickColor: 'green' } });
  put(13, 0, 'goldbag');
  // The brick already hides a goldbag; the potion takes its place, and the colour stays.
  put(13, 0, 'potion');
  // Refused, because the potion hidden at 13,0 already counts as the board's one potion. Once that
  // is taken out below, the same call succeeds.
  put(13, 4, 'potion');
  expect(boards.boardCells()).toEqual({
    '13,0': { type: 'brick', brickColor: 'green', hiddenReward: 'potion' },
  });
  operations.removeEmbeddedObject(13, 0);
  put(13, 4, 'potion');
  expect(boards.boardCells()).toEqual({ '13,0': { type: 'brick', brickColor: 'green' }, '13,4': 'potion' });
});

it('forces a mystery block only where the target would not link at once', () => {
  const { put, boards } = openGrid({ '13,0': 'mistery', '13,1': 'bomb' });
  // The bomb at 13,1 is a direct neighbour, so a mystery block forced to become a bomb would match
  // it. The block stays plain, whereas a circle is accepted.
  put(13, 0, 'bomb');
  expect(boards.boardCells()['13,0']).toBe('mistery');
  put(13, 0, 'circle');
  expect(boards.boardCells()['13,0']).toEqual({ type: 'mistery', mysteryTarget: 'circle' });
});

it('makes no undo step of a refusal, and complains only of a missing level', () => {
  const { put, operations, commands, history, screen, alerts } = openGrid();
  // The board is empty, so there is nothing to remove, clear or move, and none of these calls may
  // leave an undo step.
  operations.removeBlock(13, 0);
  commands.clearBoard();
  commands.moveBoard(0, 1);
  screen.readOnly = true;
  put(13, 0, 'bomb');
  Object.assign(screen, { readOnly: false, levelId: null });
  // Two puts come without a level, yet a single alert is expected in the end. The read-only put
  // above adds none.
  put(2, 0, 'bomb');
  put(13, 0, 'bomb');
  expect(history.canUndo()).toBe(false);
  expect(alerts).toEqual(['editor.alertSelectLevel']);
});

it('shakes the blocks of a move that does not fit', () => {
  const { commands, history } = openGrid({ '4,0': 'bomb', '4,1': 'circle' });
  commands.moveBoard(-1, 0);
  expect(shakenCells()).toEqual(['4,0', '4,1']);
  // The circle at 4,1 is in the way. Only the selected block shakes now, because a new refusal
  // first ends the shakes of the one before.
  expect(commands.moveSelection(['4,0'], 0, 1)).toBe(false);
  expect(shakenCells()).toEqual(['4,0']);
  commands.release();
  // Together the two blocks have room. A preview says so without shaking, writing or adding an
  // undo step.
  expect(commands.moveSelection(['4,0', '4,1'], 0, 1, { preview: true })).toBe(true);
  expect(shakenCells()).toEqual([]);
  expect(history.canUndo()).toBe(false);
});

it('shakes no block that comes where a refused move has just shaken one', () => {
  const { put, commands } = openGrid({ '4,0': 'bomb', '4,1': 'circle' });
  commands.moveBoard(-1, 0);
  expect(shakenCells()).toEqual(['4,0', '4,1']);
  // A move that goes through does not stop the earlier shake itself. An animation on the cell
  // would therefore carry over to the diamond put there next, which is why the pictures are the
  // ones to shake.
  commands.moveBoard(0, 1);
  put(4, 0, 'diamond');
  expect(shakenCells()).toEqual([]);
});

it('moves the rewards of a secret only sideways', () => {
  const { put, commands, screen, level } = openGrid();
  Object.assign(screen, { campaign: true, secret: true });
  put(0, 1, 'goldbag');
  put(2, 1, 'circle');
  // Traced by the pattern: the circle starts at 2,1, the step up is refused, the step down gives
  // 3,1 and the step right 3,2. The reward, stored by its column alone, goes from 1 to 2.
  commands.moveBoard(-1, 0);
  commands.moveBoard(1, 0);
  commands.moveBoard(0, 1);
  // A reward may not leave its row, even when it is selected alone.
  expect(commands.moveSelection(['0,2'], 5, 0)).toBe(false);
  expect(level()?.secret).toEqual({ pattern: { '3,2': 'circle' }, rewards: { 2: 'goldbag' } });
});

it('moves neither a secret onto steel, which would never make room for it, nor steel under a secret', () => {
  const { put, commands, screen, level, boards } = openGrid({ '9,2': 'steel', '9,4': 'brick' });
  Object.assign(screen, { campaign: true, secret: true });
  put(8, 2, 'circle');
  put(8, 4, 'bomb');
  // The bomb could go down onto the brick, but the circle would land on the steel at 9,2, so the
  // whole move is refused. Selected alone, the bomb does move.
  commands.moveBoard(1, 0);
  expect(commands.moveSelection(['8,2'], 1, 0)).toBe(false);
  expect(commands.moveSelection(['8,4'], 1, 0)).toBe(true);
  expect(level()?.secret?.pattern).toEqual({ '8,2': 'circle', '9,4': 'bomb' });
  screen.secret = false;
  // The same rule from the other side: with the secret mode off, the steel would come to lie under
  // the circle at 8,2.
  commands.moveBoard(-1, 0);
  expect(commands.moveSelection(['9,2'], -1, 0)).toBe(false);
  expect(commands.moveSelection(['9,4'], -1, -1)).toBe(true);
  expect(boards.boardCells()).toEqual({ '9,2': 'steel', '8,3': 'brick' });
});

it('moves both designs or neither', () => {
  const { put, commands, screen, boards } = openGrid({ '13,3': 'bomb' });
  Object.assign(screen, { campaign: true, scope: 'coop' });
  // Goes into the coop design alone. With the scope 'all', the bomb would have room at column 4,
  // but the refusal of the circle holds back both designs.
  put(13, 7, 'circle');
  screen.scope = 'all';
  commands.moveBoard(0, 1);
  expect(boards.boardCells()).toEqual({ '13,3': 'bomb' });
});

it('offers the bin for a selection even when no level may go', () => {
  const { commands, held } = openGrid({ '13,3': 'bomb' });
  const bin = document.querySelector<HTMLButtonElement>('#btn-editor-delete-level');
  expect([bin?.disabled, bin?.getAttribute('aria-label')]).toEqual([true, 'editor.minWorldLevels']);
  // Changing the selection does not redraw the toolbar by itself; `updateToolbar` has to be
  // called.
  held.selected = true;
  commands.updateToolbar();
  expect([bin?.disabled, bin?.getAttribute('aria-label')]).toEqual([false, 'editor.recentDeleteMany']);
});

it.each([
  [11, 'single'],
  [4242, 'all'],
  [987654, 'coop'],
] as const)(
  'undoes and redoes random edits one by one (seed %i, scope %s)',
  (seed, scope) => {
    const { put, operations, commands, columns, history, session, boards, screen, state } = openGrid({
      '13,0': 'circle',
    });
    Object.assign(screen, { campaign: scope !== 'single', scope });
    // A fixed seed gives the same edits at each run, so a failure can be repeated.
    const random = seededRandom(seed);
    // A whole number from 0 to `count - 1`.
    const below = (count: number) => Math.floor(random() * count);
    const ids = ['circle', 'bomb', 'brick', 'ice', 'mistery', 'goldbag', 'potion', 'black_hole', 'skull'];
    const anyBlock = () => {
      const keys = Object.keys(boards.boardCells());
      // An empty board has no key to pick, and the defaults then give 13,0.
      const [r = 13, c = 0] = keys[below(keys.length)]?.split(',').map(Number) ?? [];
      return [r, c] as const;
    };
    const paint = () => put(7 + below(7), below(state.visibleCols), ids[below(ids.length)] ?? '');
    // Painting fills three of the ten places, so that the board gains blocks faster than it loses
    // them. Clearing comes in about one turn of forty.
    const edits = [
      paint,
      paint,
      paint,
      () => put(...anyBlock(), 'goldbag'),
      () => operations.removeBlock(...anyBlock()),
      () => operations.removeEmbeddedObject(...anyBlock()),
      () => commands.moveBoard(below(2) ? -1 : 1, below(3) - 1),
      () => commands.moveSelection([anyBlock().join()], below(3) - 1, below(3) - 1),
      () => columns.setFromUI(3 + below(10), { side: below(2) ? 'left' : 'right' }),
      () => below(4) === 0 && commands.clearBoard(),
    ];
    const design = () => JSON.stringify([session.currentWorld, session.cells]);

    const designs = [design()];
    for (let turn = 0; turn < 60; turn++) {
      edits[below(edits.length)]?.();
      // Refused edits change nothing and must leave no undo step, so only real changes are listed.
      // Each entry stands for exactly one step.
      if (design() !== designs.at(-1)) designs.push(design());
      // After each turn the drawn grid has to show the same filled cells as the stored board.
      const shown = gridCells(editorGrid(document)).filter(isFilled).map(cellKey);
      expect(shown.sort()).toEqual(Object.keys(boards.boardCells()).sort());
    }
    // Without this, a run in which nearly all edits were refused would pass while proving little.
    expect(designs.length).toBeGreaterThan(20);
    // Starts from the last design but one, since the last is already on the board. Once the first
    // is reached, no undo step may be left over.
    for (const earlier of designs.slice(0, -1).reverse()) {
      history.undo();
      expect(design()).toBe(earlier);
    }
    expect(history.canUndo()).toBe(false);
    for (const later of designs.slice(1)) {
      history.redo();
      expect(design()).toBe(later);
    }
  },
  30_000,
);
