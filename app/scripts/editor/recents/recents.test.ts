// @vitest-environment happy-dom
import { expect, it, onTestFinished, vi } from 'vitest';
import { blockIdToIndex as typeOf } from '../../rules/block-table';
import { PAD_BUTTON } from '../../runtime/gamepad-layout';
import { mouse, useBoard } from '../board/runtime/board-test.fixture';
import type { EditorCell } from '../document/types';
import { placePopup } from './popup-layout';

const open = useBoard();
/**
 * Null when no control is highlighted, which includes a popup that is gone. The tests below use it
 * as the sign of a closed popup.
 */
const highlighted = () => document.querySelector('.editor-recent-popup .selected');
/**
 * Hands the keys straight to the board's popup handler, without sending an event through the page.
 */
const keyboard =
  ({ board }: ReturnType<typeof open>) =>
  (...keys: string[]) => {
    for (const key of keys) board._handleEditorRecentPopupKeydown(new KeyboardEvent('keydown', { key }));
  };

it('offers six blocks: those on the board first, then the latest', () => {
  const { board, recents } = open({ '13,0': { type: 'brick', brickColor: 'blue' }, '13,2': 'brick' });
  // The repeated 3 moves to the front of the latest, the unknown 9999 is never offered, and the
  // brick is already there from the board. Two bricks plus 3, 5, 4 and 2 make six, so the oldest,
  // 1, drops out.
  for (const type of [1, 2, 3, 4, 5, 3, 9999, typeOf('brick')]) board._editorRememberRecentBlock(type);
  const offered = recents.history?.choices().map(({ blockIdx, details }) => details?.brickColor ?? blockIdx);
  expect(offered).toEqual(['default', 'blue', 3, 5, 4, 2]);
});

/**
 * A brick with both a colour and a reward shows which of the two survives a replacement. The
 * reward stays with ice and with a new brick but is lost with a circle, and the red stays with
 * none of them.
 */
const hiding = { type: 'brick', brickColor: 'red', hiddenReward: 'card_upgrade' };
it.each<[EditorCell, string, EditorCell]>([
  [hiding, 'ice', { type: 'ice', hiddenReward: 'card_upgrade' }],
  [hiding, 'brick', { type: 'brick', hiddenReward: 'card_upgrade' }],
  [hiding, 'circle', 'circle'],
  [{ type: 'black_hole', blackHoleSize: 3 }, 'circle', 'circle'],
])('replaces %j by %s in one undo step', (old, id, next) => {
  const { board, recents, cell } = open({ '10,3': old });
  expect(recents.cellReplacement?.replace(cell(10, 3), typeOf(id))).toBe(true);
  expect(board._editorBoardCells()).toEqual({ '10,3': next });
  // A replaced black hole of size 3 must also free the neighbouring cells it covered.
  expect(document.querySelector('.black-hole-occupied')).toBeNull();
  board._editorUndoBoard();
  expect(board._editorBoardCells()).toEqual({ '10,3': old });
});

it.each(['board_flip', 'potion', 'circle'])('refuses a second %s next to the first', (id) => {
  const { recents, cell } = open({ '13,0': id, '13,1': 'brick' });
  expect(recents.cellReplacement?.canUse(cell(13, 1), typeOf(id))).toBe(false);
  // The cell that already holds the block may still take it, since that makes no second one.
  expect(recents.cellReplacement?.canUse(cell(13, 0), typeOf(id))).toBe(true);
});

it('recolours the selected bricks together', () => {
  const opened = open({ '13,0': 'brick', '13,1': 'circle', '13,2': 'brick' });
  const { board, grid, state, history, cell } = opened;
  grid.extendSelection(cell(13, 0), cell(13, 2));
  board._editorOpenRecentPopup(cell(13, 0));
  // The capital D moves right just as "d" does, because the handler lowers the case of the key.
  keyboard(opened)('ArrowDown', 'D', 'Enter');
  const navy = { type: 'brick', brickColor: 'navy' };
  expect(board._editorBoardCells()).toEqual({ '13,0': navy, '13,1': 'circle', '13,2': navy });
  // The choice also remains as the preferred colour for later bricks, and the popup has closed.
  expect([state.brickColorByType[-1], highlighted()]).toEqual(['navy', null]);
  board._editorUndoBoard();
  // One undo empties the history, so both bricks were recoloured in a single step.
  expect(history.canUndo()).toBe(false);
});

it('grows a black hole up to its neighbour, and takes back a size that was only shown', () => {
  const opened = open({ '10,3': 'black_hole', '10,5': 'circle', '10,1': 'circle' });
  opened.board._editorOpenRecentPopup(opened.cell(10, 3));
  // Four presses ask for more than fits. The circles two cells away on either side stop the growth
  // at size 3.
  keyboard(opened)('d', 'd', 'd', 'd');
  const slider = highlighted() as HTMLInputElement;
  slider.value = '1';
  slider.dispatchEvent(new Event('input'));
  // Size 3 covers nine cells, of which eight beside the hole's own carry this class. At the shown
  // size 1 there are none, and after Escape all eight must be back.
  expect(document.querySelectorAll('.black-hole-occupied')).toHaveLength(0);
  // As a browser does when a slider that is still held is taken away.
  vi.spyOn(Element.prototype, 'remove').mockImplementationOnce(function (this: Element) {
    slider.dispatchEvent(new Event('change'));
    this.parentNode?.removeChild(this);
  });
  keyboard(opened)('Escape');
  expect(opened.board._editorBoardCells()['10,3']).toEqual({ type: 'black_hole', blackHoleSize: 3 });
  expect(document.querySelectorAll('.black-hole-occupied')).toHaveLength(8);
});

it('keeps the mark of a selected black hole on its cells while it grows, and takes it along', () => {
  const opened = open({ '10,3': { type: 'black_hole', blackHoleSize: 2 } });
  const { board, grid, cell } = opened;
  const marked = () => document.querySelectorAll('.area-selected').length;
  const sizes: number[] = [];
  grid.selectCell(cell(10, 3));
  // From size 2, growing marks 3 × 3 = 9 cells, shrinking again marks 2 × 2 = 4, and deleting
  // leaves none.
  for (const key of ['ArrowRight', 'ArrowLeft', 'Delete']) {
    board._editorOpenRecentPopup(cell(10, 3));
    keyboard(opened)(key);
    sizes.push(marked());
  }
  expect(sizes).toEqual([9, 4, 0]);
  expect([grid.hasSelection(), board._editorBoardCells()]).toEqual([false, {}]);
});

it('removes the hidden reward, then the block, then refuses', () => {
  const opened = open({ '13,0': hiding });
  // Opens the popup anew for each removal, since what Delete takes depends on what the cell holds
  // at that moment.
  const remove = () => {
    opened.board._editorOpenRecentPopup(opened.cell(13, 0));
    keyboard(opened)('Delete');
    return opened.board._editorBoardCells()['13,0'];
  };
  expect(remove()).toEqual({ type: 'brick', brickColor: 'red' });
  expect(remove()).toBeUndefined();
  // The cell is empty by now, so the remove control is disabled. It still takes the highlight and
  // answers with the refused class, and the popup stays open.
  remove();
  expect(highlighted()?.classList).toContain('refused');
});

it('opens on a still press of 480 ms, whose click places nothing', () => {
  vi.useFakeTimers();
  // Registered with the test, so that real timers come back even when an assertion fails.
  onTestFinished(() => void vi.useRealTimers());
  const { board, cell } = open();
  const touch = { pointerType: 'touch' };
  mouse(cell(13, 0), 'pointerdown', 13, 0, touch);
  // This press drifts before the time is up, so the full 480 ms open nothing. The second press
  // keeps still and does open the popup.
  mouse(cell(13, 0), 'pointermove', 13, 0.18, touch);
  vi.advanceTimersByTime(480);
  expect(highlighted()).toBeNull();
  mouse(cell(13, 0), 'pointerdown', 13, 0, touch);
  vi.advanceTimersByTime(480);
  expect(highlighted()).not.toBeNull();
  board._editorCloseRecentPopup();
  // No time passes between the opening and this click, so it falls within the span in which clicks
  // are suppressed, even though the popup is already closed.
  cell(13, 0).dispatchEvent(new MouseEvent('click', { detail: 1, bubbles: true, cancelable: true }));
  expect(board._editorBoardCells()).toEqual({});
});

it.each([
  ['mouse', true],
  ['touch', false],
])('closes by a press of the %s beside it, and keeps its click from the board', (pointerType, atOnce) => {
  const { board, cell } = open();
  board._editorOpenRecentPopup(cell(13, 0));
  const overlay = document.querySelector<HTMLElement>('.editor-recent-overlay');
  overlay?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerType }));
  // The mouse has closed the popup by now, while the finger's press waits for its click. After the
  // click below, both must be closed.
  expect(highlighted() === null).toBe(atOnce);
  overlay?.click();
  expect(highlighted()).toBeNull();
});

it('stays closed when Back or a level test comes during the press', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { held, cell } = open();
  mouse(cell(13, 0), 'pointerdown', 13, 0);
  // Cancelled before the 480 ms are over, so the time that runs out afterwards must find nothing
  // left to open.
  held.pointerDrag?.cancel();
  vi.advanceTimersByTime(480);
  expect(highlighted()).toBeNull();
});

it.each([
  ['Escape', ['Escape'], 'previewing'],
  ['a choice', ['Enter'], 'filled'],
])('gives the focus back to its cell after %s', (_end, keys, mark) => {
  const opened = open();
  const anchor = opened.cell(13, 0);
  anchor.classList.add('editor-gamepad-focus');
  opened.board._editorSetLastDragged(0);
  opened.board._editorOpenRecentPopup(anchor, { source: 'gamepad' });
  // While the popup is open, the focus is on its highlighted control and the cell shows no preview
  // of the block to place.
  expect([document.activeElement, anchor.classList.contains('previewing')]).toEqual([highlighted(), false]);
  keyboard(opened)(...keys);
  expect(document.activeElement).toBe(anchor);
  // Escape brings the preview back to the cell, while Enter has put the chosen block there.
  expect(anchor.classList).toContain(mark);
});

it('opens for a large black hole from any cell that it covers, and gives the focus back there', () => {
  const opened = open({ '10,3': { type: 'black_hole', blackHoleSize: 3 } });
  const covered = opened.cell(11, 4);
  opened.board._editorOpenRecentPopup(covered, { source: 'gamepad' });
  // Unlike a size that the slider only showed, one changed by an arrow key is stored at once, so
  // Escape does not take it back.
  keyboard(opened)('ArrowLeft', 'Escape');
  expect(opened.board._editorBoardCells()['10,3']).toEqual({ type: 'black_hole', blackHoleSize: 2 });
  expect(document.activeElement).toBe(covered);
});

it('waits for the A button to be let go, and repeats a held direction', () => {
  const { board, recents, cell } = open({ '13,0': 'board_flip' });
  const hold = (button: number, now: number) => {
    // Only the one given button is pressed, so holding a direction also counts as letting go of A.
    const buttons = Array.from({ length: 16 }, (_, at) => ({ pressed: at === button }));
    return board._handleEditorRecentGamepadInput({ buttons } as unknown as Gamepad, now);
  };
  board._editorOpenRecentPopup(cell(13, 0), { source: 'gamepad' });
  recents.controller?.setGamepadAwaitRelease(true);
  // This A is still the one that opened the popup. It must not activate the highlighted control,
  // or the popup would be closed before the directions are tried.
  hold(PAD_BUTTON.a, 0);
  // Each entry also checks the poll's answer: if the popup had not taken the input, false would
  // stand in place of the text. The clock starts at random, and the moves at 0, 260 and 425 lead
  // to 30, 60 and 90.
  const seen = [0, 259, 260, 424, 425].map(
    (now) => hold(PAD_BUTTON.right, now) && highlighted()?.textContent,
  );
  expect(seen).toEqual(['30', '30', '60', '60', '90']);
  hold(PAD_BUTTON.a, 500);
  expect(board._editorBoardCells()['13,0']).toEqual({ type: 'board_flip', boardFlipIntervalMs: 90000 });
  // The activation at 500 has closed the popup, so this poll is left for others.
  expect(hold(PAD_BUTTON.a, 600)).toBe(false);
});

// In the first case 600 − 15 − 300 = 285 leaves room above, and 500 − 100 = 400 centres the popup.
// In the second, 320 − 15 − 300 = 5 is under the margin of 12, so the popup goes below at 370 + 15
// = 385. Its left edge is held at 12, and the arrow, which would stand at 8, at 22.
it.each([
  [
    { centreX: 500, top: 600, bottom: 650 },
    { side: 'above', left: 400, top: 285, arrowX: 100 },
  ],
  [
    { centreX: 20, top: 320, bottom: 370 },
    { side: 'below', left: 12, top: 385, arrowX: 22 },
  ],
])('places the popup for a cell at %j', (cell, place) => {
  expect(placePopup({ width: 1000, height: 800 }, { width: 200, height: 300 }, cell)).toEqual(place);
});
