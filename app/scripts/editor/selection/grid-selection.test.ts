// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { mouse, useBoard } from '../board/runtime/board-test.fixture';

const open = useBoard();
/**
 * Makes a new record on each call, so the one given to `open` and the one compared with later are
 * never the same object.
 */
const pair = () => ({ '13,1': 'circle', '13,2': 'cross', '13,5': 'diamond' });
type Place = [number, number];

/**
 * Leaves the button down: the gesture ends when the returned function is called, with `pointerup`
 * unless told otherwise. `init` reaches only the press, which is where an area reads Ctrl.
 */
function drag(cell: (r: number, c: number) => HTMLElement, from: Place, to: Place, init?: PointerEventInit) {
  mouse(cell(...from), 'pointerdown', ...from, init);
  mouse(document.body, 'pointermove', ...to);
  return (end = 'pointerup') => mouse(document.body, end, ...to);
}

it('selects an area, adds with Ctrl, and restores the selection when the gesture is cancelled', () => {
  const { grid, cell } = open(pair());
  drag(cell, [12, 0], [13, 2])();
  cell(13, 2).dispatchEvent(new MouseEvent('click', { detail: 1, bubbles: true, cancelable: true }));
  expect(grid.selectionPositions()).toEqual(['13,1', '13,2']);
  // Without Ctrl the area starts from an empty base, so 13,5 alone is selected on the way. The
  // cancel brings back the two positions held at the press.
  drag(cell, [12, 4], [13, 6])('pointercancel');
  expect(grid.selectionPositions()).toEqual(['13,1', '13,2']);
  drag(cell, [12, 4], [13, 6], { ctrlKey: true })();
  expect(grid.selectionPositions()).toEqual(['13,1', '13,2', '13,5']);
  expect(document.querySelector<HTMLElement>('.editor-selection-frame')?.hidden).toBe(true);
});

it('keeps the selection from the click that follows, however late a busy page hears of it', () => {
  const { grid, cell, screen } = open(pair());
  const release = new PointerEvent('pointerup', { bubbles: true, pointerId: 1 });
  const click = new MouseEvent('click', { bubbles: true });
  // Both events get the same time stamp, as `endedWith` compares just that. The clock then moves
  // 400 ms on, past the 100 ms in which clicks are suppressed, so the stamp is all that marks the
  // click as an echo.
  for (const event of [release, click]) Object.defineProperty(event, 'timeStamp', { value: 5000 });
  drag(cell, [12, 0], [13, 2]);
  document.body.dispatchEvent(release);
  screen.now += 400;
  cell(12, 0).dispatchEvent(click);
  expect(grid.selectionPositions()).toEqual(['13,1', '13,2']);
  cell(12, 0).click();
  expect(grid.selectionPositions()).toEqual([]);
});

it('leaves the click to a press that travels less than 6 px', () => {
  const { board, cell } = open();
  // A tenth of a column stays below the threshold, so the gesture never becomes active and
  // suppresses no click.
  drag(cell, [13, 0], [13, 0.1])();
  cell(13, 0).click();
  expect(board._editorBoardCells()).toEqual({ '13,0': 'circle' });
});

it.each<[string, Place]>([
  ['a block', [13, 1]],
  ['an area', [12, 0]],
])('opens no recent blocks for a right click while the other button drags %s', (_what, from) => {
  const { cell, recents } = open(pair());
  const popup = () => Boolean(recents.controller?.popup());
  const release = drag(cell, from, [10, 3]);
  mouse(cell(...from), 'contextmenu', ...from);
  expect(popup()).toBe(false);
  release();
  // The same kind of click opens the popup once the button is up, which shows that the running
  // drag was what held it back.
  mouse(cell(13, 5), 'contextmenu', 13, 5);
  expect(popup()).toBe(true);
});

it('drags a selection as one undo step, and not onto another block', () => {
  const { board, grid, cell } = open(pair());
  grid.extendSelection(cell(13, 1), cell(13, 2));
  const letGo = drag(cell, [13, 1], [13, 4]);
  // Three columns to the right takes 13,2 to 13,5, where the diamond lies, so the whole move is
  // refused and the ghost with its two copies turns invalid.
  expect(document.querySelector('.editor-selection-ghost.invalid')?.children).toHaveLength(2);
  letGo();
  expect(board._editorBoardCells()).toEqual(pair());
  drag(cell, [13, 1], [10, 2])();
  expect(grid.selectionPositions()).toEqual(['10,2', '10,3']);
  expect(
    document.querySelector('.editor-selection-ghost, .dragging, .editor-pointer-drag-active'),
  ).toBeNull();
  board._editorUndoBoard();
  expect(board._editorBoardCells()).toEqual(pair());
  // Null rather than false: after the undo nothing is selected that could be moved.
  expect(grid.moveSelection(0, 1)).toBeNull();
});

it.each<[string, (opened: ReturnType<typeof open>) => unknown]>([
  ['is being drawn', ({ cell }) => drag(cell, [12, 0], [13, 2])],
  ['the keyboard has framed', ({ grid, cell }) => grid.extendSelection(cell(12, 0), cell(13, 2))],
])('counts an area that %s over no block as a selection to clear', (_, frame) => {
  const opened = open();
  frame(opened);
  const { grid } = opened;
  expect([grid.clearSelection(), grid.clearSelection()]).toEqual([true, false]);
});

it.each<[string, (opened: ReturnType<typeof open>) => unknown]>([
  ['their selection is cleared', ({ grid }) => grid.clearSelection()],
  ['an undo draws the board anew', ({ board }) => board._editorUndoBoard()],
])('lets go of the blocks when %s on the way', (_, change) => {
  const opened = open(pair());
  const { board, grid, cell } = opened;
  // This block gives the undo case a step to take back. It stays on the board in the other case,
  // hence the looser match at the end.
  cell(9, 7).click();
  grid.extendSelection(cell(13, 1), cell(13, 2));
  // Column 20 is off the board, so letting go there would delete the pair if the gesture still
  // held it.
  const letGo = drag(cell, [13, 1], [13, 20]);
  change(opened);
  letGo();
  expect(document.querySelector('.editor-selection-ghost, .dragging, .editor-break-fragment')).toBeNull();
  expect(board._editorBoardCells()).toMatchObject(pair());
});

it('takes a grown black hole by any of its cells, and throws it off the board', () => {
  const { board, grid, cell } = open({ '10,3': { type: 'black_hole', blackHoleSize: 3 } });
  grid.extendSelection(cell(8, 1), cell(9, 2));
  // The rectangle covers rows 8 to 9 and columns 1 to 2 and misses the core at 10,3. Another cell
  // of the hole brings in its owner, and painting by owner marks 3 × 3 = 9 cells.
  expect(document.querySelectorAll('.area-selected')).toHaveLength(9);
  grid.clearSelection();
  drag(cell, [10, 3], [10, 20])();
  expect(board._editorBoardCells()).toEqual({});
  expect(document.querySelector('.editor-break-fragment')).not.toBeNull();
});

it('deletes only from a selected cell, in one step, and never while read-only', () => {
  const { board, grid, state, cell } = open(pair());
  grid.extendSelection(cell(13, 1), cell(13, 2));
  expect(grid.deleteSelection(cell(13, 5))).toBe(false);
  state.readOnly = true;
  // True means that the selection took the request, not that a block went.
  expect(grid.deleteSelection()).toBe(true);
  expect(board._editorBoardCells()).toEqual(pair());
  state.readOnly = false;
  grid.deleteSelection();
  expect(board._editorBoardCells()).toEqual({ '13,5': 'diamond' });
  board._editorUndoBoard();
  expect(board._editorBoardCells()).toEqual(pair());
});

it('ends when the world is locked', () => {
  const { board, grid, cell } = open(pair());
  grid.extendSelection(cell(13, 1), cell(13, 2));
  board._editorSetReadOnly(true);
  expect([grid.hasSelection(), document.querySelector('.area-selected')]).toEqual([false, null]);
});
