// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { blockIdToIndex as typeOf } from '../../../rules/block-table';
import { cellKey } from '../../grid/cells';
import { buttonById } from '../../persistence/buttons';
import { mouse, useBoard } from './board-test.fixture';

/**
 * Called at the top of the module because it registers the `afterEach` that closes the board. Each
 * test then calls `open` for a board of its own.
 */
const open = useBoard();
/**
 * A function, since the page is mounted again for each test and the button's state changes within
 * one.
 */
const wayOut = () => buttonById(document, 'btn-editor-withdraw-world');
/**
 * The argument is the name of a CSS pseudo-class, so `not(:disabled)` becomes
 * `.editor-cols-handle:not(:disabled)` and counts the usable handles.
 */
const columnHandles = (state: string) => document.querySelectorAll(`.editor-cols-handle:${state}`).length;

it('locks a published world, and lets an administrator moderate it', () => {
  const { board, state, session, recents, cell } = open();
  // The popup is opened first to show that locking closes it. The click that follows must leave
  // the board empty.
  board._editorOpenRecentPopup(cell(13, 0));
  board._editorSetReadOnly(true);
  cell(13, 0).click();
  expect([recents.controller?.popup(), board._editorBoardCells()]).toEqual([null, {}]);
  expect(buttonById(document, 'cfg-max-types')?.disabled).toBe(true);
  expect(columnHandles('disabled')).toBe(2);
  expect(wayOut()?.dataset.readonlyAction).toBe('withdraw');

  Object.assign(session.currentWorld ?? {}, { isPublic: true });
  // The state is assigned directly, which redraws nothing, so the popover has to be synced before
  // the button shows its new text.
  state.adminWriteMode = true;
  board._editorSyncReadOnlyPopover();
  expect(wayOut()?.textContent).toBe('editor.allowEdit');

  state.moderationEditing = true;
  board._editorSetReadOnly(false);
  expect([wayOut()?.dataset.readonlyAction, wayOut()?.disabled]).toEqual(['readonly', false]);
  expect(columnHandles('not(:disabled)')).toBe(2);
  // The edit comes first and the sync second: with a block just placed, the way back to read-only
  // must be disabled, although it was enabled a moment ago.
  cell(13, 0).click();
  board._editorSyncReadOnlyPopover();
  expect(wayOut()?.disabled).toBe(true);
});

it('has a secret layout in the campaign only, made of what the level deals', () => {
  const { board, screen, state, cell } = open();
  // Outside the campaign the toggle has no effect. The same call is repeated below after
  // `screen.campaign` is set, and there it also clears the block chosen before.
  board._editorToggleSecretMode();
  expect(board._editorIsSecretMode()).toBe(false);
  screen.campaign = true;
  Object.assign(document.getElementById('cfg-max-types') ?? {}, { value: '3' });
  board._editorSetLastDragged(10);
  board._editorToggleSecretMode();
  expect(state.lastDraggedBlock).toBeNull();

  // Asks whether a block could be dropped in column 0 of a row, without placing it. The answers
  // below differ by row: `card_upgrade` fits row 0 but not row 5, and `circle` fits row 2 but not
  // row 1.
  const fits = (id: string, row: number) => board._editorCanDropOnCell(cell(row, 0), typeOf(id), null);
  expect([fits('card_upgrade', 0), fits('card_upgrade', 5), fits('circle', 1), fits('circle', 2)]).toEqual([
    true,
    false,
    false,
    true,
  ]);
  // The bomb is refused while its special is inactive and accepted once it is listed. The brick
  // stays refused even then, so being active is not enough for it.
  expect(fits('bomb', 5)).toBe(false);
  const dealt = ['bomb', 'ice', 'brick'];
  for (const id of dealt) screen.specials.add(id);
  expect(dealt.map((id) => fits(id, 5))).toEqual([true, true, false]);
  // Row 1 takes no block here, so the cursor passes over it: upwards to 0 with a step of -1, and
  // down to 2 without one. Row 99 is brought back to the last row, 13.
  expect([
    board._editorNavigableRow(1, -1),
    board._editorNavigableRow(1),
    board._editorNavigableRow(99),
  ]).toEqual([0, 2, 13]);
});

it('puts steel nowhere under a secret, which would never get room there, nor in the place of another block', () => {
  const { board, screen, recents, cell } = open({ '13,2': 'brick', '13,4': 'brick' });
  screen.campaign = true;
  board._editorToggleSecretMode();
  // These clicks land in the secret layout and put circles at 13,0 and 13,2, the second one
  // beneath a brick of the ordinary board.
  for (const col of [0, 2]) cell(13, col).click();
  board._editorToggleSecretMode();
  board._editorSetLastDragged(typeOf('steel'));
  // Steel is tried by click on empty cells and by replacement on bricks. Columns 0 and 2 have a
  // secret beneath and refuse it; columns 1 and 4 have none and take it. The brick at 13,2 must
  // survive its refused replacement.
  for (const col of [0, 1]) cell(13, col).click();
  for (const col of [2, 4]) recents.cellReplacement?.replace(cell(13, col), typeOf('steel'));
  expect(board._editorBoardCells()).toEqual({ '13,1': 'steel', '13,2': 'brick', '13,4': 'steel' });
});

it('undoes each step in the layout in which it was made', () => {
  const { board, screen, level, cell } = open();
  screen.campaign = true;
  cell(13, 0).click();
  board._editorToggleSecretMode();
  cell(2, 0).click();
  // The secret step is stored in the level's own `secret.pattern`, apart from the ordinary cells,
  // where the click at 13,0 went.
  expect(level()?.secret?.pattern).toEqual({ '2,0': 'circle' });
  board._editorUndoBoard();
  // The first undo empties the secret layout and stays in it, because that step was made there.
  // The second belongs to the ordinary layout, so it leaves the secret mode and then the circle is
  // gone.
  expect([board._editorIsSecretMode(), board._editorLevelHasSecret(level())]).toEqual([true, false]);
  board._editorUndoBoard();
  expect([board._editorIsSecretMode(), board._editorBoardCells()]).toEqual([false, {}]);
});

it('discards as a step that can be undone', () => {
  const { board, session, cell } = open();
  // With nothing unsaved there is nothing to discard, and the answer is false.
  expect(board._editorDiscard()).toBe(false);
  cell(13, 0).click();
  expect(board._editorDiscard()).toBe(true);
  expect([session.dirty, board._editorBoardCells()]).toEqual([false, {}]);
  board._editorUndoBoard();
  // Undoing the discard brings the circle back, and the session counts as unsaved again because
  // the board differs from the saved world once more.
  expect([session.dirty, board._editorBoardCells()]).toEqual([true, { '13,0': 'circle' }]);
});

it('shows the name that the world has after an undo, a redo and a discard', () => {
  const { board, session, history } = open();
  // Runs one action and reads the title straight after it. `map` goes through the three in order
  // on the same board, so each starts from the state that the one before left.
  const shown = (act: () => unknown) => {
    act();
    return document.getElementById('editor-world-title')?.textContent;
  };
  // The name is changed on the world itself, without an editor action, so `markDirty` is needed to
  // make the change a step that undo can take back.
  Object.assign(session.currentWorld ?? {}, { name: 'Imported' });
  history.markDirty();
  expect([board._editorUndoBoard, board._editorRedoBoard, board._editorDiscard].map(shown)).toEqual([
    'Garden',
    'Imported',
    'Garden',
  ]);
});

it('goes to the first level when a discard takes the selected one away, and back with an undo', () => {
  const { board, session, navigation, history } = open({ '13,0': 'circle' });
  // The new level exists in the open world but not in the saved one, so the discard removes the
  // level that is selected at that time.
  session.currentWorld?.levels?.push({ id: 'new' });
  navigation.currentLevel = { worldId: 'w', levelId: 'new' };
  history.markDirty();
  board._editorDiscard();
  expect([navigation.currentLevel.levelId, board._editorBoardCells()]).toEqual(['a', { '13,0': 'circle' }]);

  // However long the list is, the level of an undone step is in sight.
  document.body.insertAdjacentHTML(
    'beforeend',
    '<div id="editor-tree"><p class="editor-level-item" data-level="new"></p></div>',
  );
  const scroll = vi.spyOn(Element.prototype, 'scrollIntoView');
  board._editorUndoBoard();
  expect(navigation.currentLevel.levelId).toBe('new');
  // `mock.instances` holds the elements on which the spied method was called, so this demands
  // exactly one scroll, and that to the entry of the restored level.
  expect(scroll.mock.instances).toEqual([document.querySelector('[data-level="new"]')]);
  scroll.mockRestore();
});

it('forgets recent blocks and the secret mode when a world is loaded', async () => {
  const { board, screen, recents } = open();
  screen.campaign = true;
  board._editorRememberRecentBlock(5);
  board._editorToggleSecretMode();
  expect(await board._editorLoadWorld('w')).toBe(true);
  expect(board._editorIsSecretMode()).toBe(false);
  // Block 5, remembered before the load, is gone, and the choices consist of block 0 alone.
  expect(recents.history?.choices().map(({ blockIdx }) => blockIdx)).toEqual([0]);
});

it('lets a mouse that lies still take nothing from the cursor, and hovers again as soon as it moves', () => {
  const { board, grid, cell } = open();
  const previewed = () =>
    [...document.querySelectorAll<HTMLElement>('.editor-cell.previewing')].map((shown) => cellKey(shown));
  const cursor = cell(13, 4);
  board._editorSetLastDragged(0);
  mouse(cell(10, 1), 'pointerenter', 10, 1);
  expect(previewed()).toEqual(['10,1']);

  cursor.classList.add('editor-gamepad-focus');
  // The preview now belongs to the cursor at 13,4. The mouse then leaves and enters again at the
  // same place, which must not draw it back to 10,1.
  grid.setCursorPreview(cursor);
  // As a browser does when something is closed over the board.
  mouse(cell(10, 1), 'pointerleave', 10, 1);
  mouse(cell(10, 1), 'pointerenter', 10, 1);
  expect(previewed()).toEqual(['13,4']);

  cursor.classList.remove('editor-gamepad-focus');
  grid.clearCursorPreview();
  // The controller has gone on to another panel.
  document.body.classList.add('gamepad-active');
  // No cursor is shown any more, yet `gamepad-active` on the body is enough to keep a resting
  // mouse from starting a preview.
  mouse(cell(10, 1), 'pointerleave', 10, 1);
  mouse(cell(10, 1), 'pointerenter', 10, 1);
  expect(previewed()).toEqual([]);

  document.body.classList.remove('gamepad-active');
  // A `pointermove` shows that the mouse is really in use, so the preview returns without another
  // `pointerenter`.
  mouse(cell(10, 1), 'pointermove', 10, 1);
  expect(previewed()).toEqual(['10,1']);
});

it('shows the chosen block under the mouse again when the board was drawn anew', () => {
  const { board, cell } = open();
  // The element is kept across the redraw and checked at the end, so the test also relies on the
  // grid reusing its cells.
  const under = cell(10, 1);
  board._editorSetLastDragged(0);
  mouse(under, 'pointerenter', 10, 1);
  under.click();
  // The undo redraws the board under a mouse that has not left the cell. No new `pointerenter`
  // will come, so the next move has to restore the preview.
  board._editorUndoBoard();
  mouse(under, 'pointermove', 10, 1);
  expect(under.classList).toContain('previewing');
});
