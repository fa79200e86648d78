// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { blockIdToIndex } from '../../rules/block-table';
import type { EditorBoard } from '../document/types';
import { cellPlace, editorGrid, gridCells } from '../grid/cells';
import { openDragBoard } from './drag.fixture';
import { _dragInsertBeforeElement } from './geometry';

type Place = [row: number, col: number];
const OFF_BOARD: Place = [20, 20];
/**
 * The board of the running test. The helpers below and the clean-up read it, so each test has to
 * call `open` before it uses them.
 */
let opened: ReturnType<typeof openDragBoard>;

/** Cells of 50 px with gaps of 10. */
function open(board: EditorBoard = {}) {
  opened = openDragBoard(board);
  const grid = editorGrid(document);
  // The test page does no layout, so the boxes are supplied by hand. Eight columns take 7 × 60 +
  // 50 = 470 px and fourteen rows take 13 × 60 + 50 = 830 px.
  if (grid) grid.getBoundingClientRect = () => new DOMRect(0, 0, 470, 830);
  for (const cell of gridCells(grid)) {
    const { r, c } = cellPlace(cell);
    // Cell 13,2 covers 120 to 170 across and 780 to 830 down, so its middle is at 145, 805.
    cell.getBoundingClientRect = () => new DOMRect(c * 60, r * 60, 50, 50);
  }
  return opened;
}

/**
 * The events bubble, because presses are heard on ancestors and moves and releases on the
 * document. Another `pointerId` stands for another finger.
 */
function send(target: EventTarget, type: string, clientX: number, clientY: number, pointerId = 1): void {
  const init = { clientX, clientY, pointerId, isPrimary: true, bubbles: true, cancelable: true };
  target.dispatchEvent(new PointerEvent(type, init));
}

/**
 * Presses at 5000, 500 whatever the source is, so even a drop on the source's own cell travels far
 * enough to count as a drag. The move and the release both hit the middle of the target cell.
 */
function drag(from: Place | string, [row, col]: Place): void {
  send(typeof from === 'string' ? opened.tile(from) : opened.cell(...from), 'pointerdown', 5000, 500);
  send(document, 'pointermove', col * 60 + 25, row * 60 + 25);
  send(document, 'pointerup', col * 60 + 25, row * 60 + 25);
}

const ghost = () => document.querySelector<HTMLElement>('.editor-drag-ghost');
const brickWith = (hiddenReward: string) => ({ type: 'brick', hiddenReward, brickColor: 'navy' });
const NAVY_BRICK = { type: 'brick', brickColor: 'navy' };
const hole = (blackHoleSize: number) => ({ type: 'black_hole', blackHoleSize });
const mystery = (mysteryTarget: string) => ({ type: 'mistery', mysteryTarget });

beforeEach(() => vi.useFakeTimers());
// Open drags, fragments and the palette are ended while the timers are still faked, so their
// clean-up clears the timers it set. Real timers come back last.
afterEach(() => {
  opened.pointerDrag.release();
  opened.breakView.clear();
  opened.palette.dispose();
  vi.useRealTimers();
});

describe('a drag', () => {
  it.each<[string, EditorBoard, Place | string, Place, EditorBoard]>([
    ['places a tile', {}, 'brick', [13, 0], { '13,0': 'brick' }],
    ['moves a brick in its colour', { '13,0': NAVY_BRICK }, [13, 0], [13, 3], { '13,3': NAVY_BRICK }],
    ['moves a symbol next door', { '13,0': 'circle' }, [13, 0], [13, 1], { '13,1': 'circle' }],
    ['moves the one potion', { '13,0': 'potion' }, [13, 0], [13, 3], { '13,3': 'potion' }],
    ['moves a hole within its reach', { '8,3': hole(2) }, [8, 3], [8, 4], { '8,4': hole(2) }],
    ['replaces a reward', { '13,0': brickWith('hook') }, 'potion', [13, 0], { '13,0': brickWith('potion') }],
    [
      'hides a block',
      { '13,0': NAVY_BRICK, '13,2': 'hook' },
      [13, 2],
      [13, 0],
      { '13,0': brickWith('hook') },
    ],
    ['sets a target', { '13,0': 'mistery' }, 'circle', [13, 0], { '13,0': mystery('circle') }],
    [
      'takes a target out',
      { '13,0': mystery('cross') },
      [13, 0],
      [13, 2],
      { '13,0': 'mistery', '13,2': 'cross' },
    ],
    [
      'takes a reward out',
      { '13,0': brickWith('potion') },
      [13, 0],
      [13, 2],
      { '13,0': NAVY_BRICK, '13,2': 'potion' },
    ],
    ['throws a reward off', { '13,0': brickWith('potion') }, [13, 0], OFF_BOARD, { '13,0': NAVY_BRICK }],
    ['throws a block off', { '13,0': 'circle' }, [13, 0], OFF_BOARD, {}],
  ])('%s, as one undo step', (_what, before, from, to, after) => {
    // The clone keeps `before` unchanged for the comparison after the undo, whatever the drag
    // writes.
    const { boards, history, state } = open(structuredClone(before));
    drag(from, to);
    expect(boards.boardCells()).toEqual(after);
    // Compares the page with the document: a cell that was written but not redrawn, or the
    // reverse, shows up as a wrong count.
    expect(document.querySelectorAll('.editor-cell.filled')).toHaveLength(Object.keys(after).length);
    // Compares by identity, which works because the rows pass the `OFF_BOARD` constant itself.
    // Only a block or reward thrown off the board breaks into fragments, 14 of them.
    expect(document.querySelectorAll('.editor-break-fragment')).toHaveLength(to === OFF_BOARD ? 14 : 0);
    expect(document.querySelector('.editor-drag-ghost, .dragging, .drag-over')).toBeNull();
    expect(state.dragSourceCell).toBeNull();
    // A single undo must restore everything. A move both empties one cell and fills another, so a
    // second history entry between the two would leave the board halfway.
    history.undo();
    expect(boards.boardCells()).toEqual(before);
  });

  it.each<[string, EditorBoard, Place | string, Place]>([
    ['in the spawn rows', {}, 'circle', [3, 0]],
    ['on a block', { '13,0': 'cross' }, 'circle', [13, 0]],
    ['beside its like', { '13,0': 'circle' }, 'circle', [13, 1]],
    ['as a second potion', { '13,0': brickWith('potion') }, 'potion', [13, 4]],
    [
      'as a second flip',
      { '13,0': { type: 'board_flip', boardFlipIntervalMs: 'random' } },
      'board_flip',
      [13, 4],
    ],
    ['under a hole', { '8,3': hole(2) }, 'circle', [8, 4]],
    ['on its own cell', { '13,0': brickWith('hook') }, [13, 0], [13, 0]],
    ['where a reward is refused', { '13,0': brickWith('hook'), '13,1': 'steel' }, [13, 0], [13, 1]],
    ['with a tile off the board', {}, 'circle', OFF_BOARD],
  ])('changes nothing %s', (_what, board, from, to) => {
    const { boards, pointerDrag, remembered } = open(structuredClone(board));
    drag(from, to);
    // The clock stands still under faked timers, so the time can be compared exactly. Clicks are
    // held off for 650 ms even when the drop was refused.
    expect(pointerDrag.suppressClickUntil).toBe(Date.now() + 650);
    expect(boards.boardCells()).toEqual(board);
    expect(remembered).toEqual([]);
  });

  // The way counts as well as the distance: 30 px straight down starts nothing, while 9, 9 (about
  // 12.7 px) does and 9, 0 does not.
  it.each([
    [9, 0, false],
    [0, 30, false],
    [9, 9, true],
  ])('from a tile moved by %i, %i starts: %s', (dx, dy, starts) => {
    send(open().tile('cross'), 'pointerdown', 900, 100);
    send(document, 'pointermove', 900 + dx, 100 + dy);
    expect(ghost() !== null).toBe(starts);
    send(document, 'pointerup', 900 + dx, 100 + dy);
    opened
      .tile('cross')
      .dispatchEvent(new MouseEvent('click', { detail: 1, bubbles: true, cancelable: true }));
    // The click that follows a press selects the tile only if no drag came of it. After a drag the
    // same click has to be swallowed.
    expect(opened.tile('cross').classList.contains('selected')).toBe(!starts);
  });

  it('is put back, and thrown off no more by the release', () => {
    const { cell, boards, pointerDrag } = open({ '13,0': 'circle' });
    send(cell(13, 0), 'pointerdown', 25, 805);
    // A press that has not moved is no drag yet, so there is nothing to put back and `cancel`
    // answers false.
    expect(pointerDrag.cancel()).toBe(false);
    send(cell(13, 0), 'pointerdown', 25, 805);
    send(document, 'pointermove', 25, 625);
    expect(pointerDrag.cancel()).toBe(true);
    // This release lies off the board, where a running drag would throw the circle away. After
    // `cancel` it must find no drag to end.
    send(document, 'pointerup', 5000, 500);
    expect([ghost(), boards.boardCells()]).toEqual([null, { '13,0': 'circle' }]);
  });

  it('snaps over a free cell, ignores a second finger and ends with the focus', () => {
    const { cell, boards } = open({ '13,0': 'circle' });
    send(cell(13, 0), 'pointerdown', 25, 805);
    // The middle of cell 0,0, in the spawn rows, where a circle is refused.
    send(document, 'pointermove', 25, 25);
    expect(ghost()?.className).toContain('invalid');
    // 117 falls in the gap between column 1, which ends at 110, and column 2, which starts at 120.
    // Column 2 is nearer, 3 px against 7, so the ghost snaps to its corner at 120, 600.
    send(document, 'pointermove', 117, 625);
    // The ghost moves in a frame, which the fixture runs after 16 ms.
    vi.advanceTimersByTime(20);
    expect(ghost()?.style.transform).toBe('translate3d(120px, 600px, 0) scale(1)');
    expect([...document.querySelectorAll('.drag-over')]).toEqual([cell(10, 2)]);
    // Pointer 2 did not start the drag, so its release leaves the ghost in place.
    send(document, 'pointerup', 117, 625, 2);
    expect(ghost()).not.toBeNull();
    window.dispatchEvent(new Event('blur'));
    expect(ghost()).toBeNull();
    expect(boards.boardCells()).toEqual({ '13,0': 'circle' });
  });

  it.each<[string, (board: ReturnType<typeof open>) => void]>([
    ['an undo', ({ history }) => history.undo()],
    ['another level', ({ screen }) => Object.assign(screen, { levelId: 'b' })],
  ])('ends when %s takes its block away', (_what, interfere) => {
    const circles = { '13,0': 'circle', '13,5': 'circle' };
    const board = open({ ...circles });
    const { boards, cell, history } = board;
    // Level `b` gets the same circles, while the skull below goes to level `a` only. Undoing and
    // changing level therefore both leave a circle at 13,0: the source cell is still filled, but
    // no longer with the block that was picked up.
    boards.replaceCells(circles, 'b');
    // The entry is taken before the skull is written, so the undo brings the circle back.
    history.push();
    boards.writeCell('a', '13,0', 'skull');
    history.markDirty();
    send(cell(13, 0), 'pointerdown', 25, 805);
    send(document, 'pointermove', 25, 625);
    interfere(board);
    // The next move is what notices the change and ends the drag. The release after it, over the
    // free cell 13,4, must then place nothing.
    send(document, 'pointermove', 265, 805);
    expect(ghost()).toBeNull();
    send(document, 'pointerup', 265, 805);
    expect(boards.boardCells()).toEqual(circles);
  });

  it('that is no block is refused', () => {
    const { dropTarget, cell } = open();
    expect(dropTarget.drop({ dataTransfer: { getData: () => 'abc' } }, cell(13, 0))).toBe(false);
  });
});

it('keeps a colour for each brick, and drags the tile in it', () => {
  const { hover, state, boards } = open();
  hover.setLastDragged(blockIdToIndex('brick'), { details: { brickColor: 'navy' } });
  // Chosen without a colour and with none kept for this type, so it falls back to `default` and
  // does not inherit navy from the other brick.
  hover.setLastDragged(blockIdToIndex('brick_damaged'));
  expect(state.lastDraggedDetails).toEqual({ brickColor: 'default' });
  // The tile itself names no colour; navy comes from what was kept for `brick` two choices
  // earlier.
  drag('brick', [13, 0]);
  expect(boards.boardCells()).toEqual({ '13,0': NAVY_BRICK });
});

it('previews a refused block too, and judges anew when another is selected', () => {
  const { hover, cell } = open({ '13,0': 'circle' });
  // No block is chosen first: the test relies on the one that is selected while the board opens,
  // since nothing is previewed while `lastDraggedBlock` is null.
  hover.showHoverPreview(cell(13, 1));
  expect(cell(13, 1).matches('.previewing.invalid-drop')).toBe(true);
  // Selecting another block redraws the open preview without a new hover. A cross may stand beside
  // a circle, so the same cell turns from refused to allowed.
  hover.setLastDragged(blockIdToIndex('cross'));
  expect(cell(13, 1).matches('.previewing.drag-over:not(.invalid-drop)')).toBe(true);
  hover.release();
  expect(document.querySelector('.previewing, .drag-over')).toBeNull();
});

it('inserts a list item before the middle that lies nearest below', () => {
  const { cell } = open();
  const before = (y: number, ...ignored: Element[]) =>
    _dragInsertBeforeElement(document.body, '.editor-cell[data-c="0"]', y, ignored);
  // The middles in column 0 lie at 25, 85, 145 and so on to 805. At 25 the first middle is level
  // with the pointer, not below it, so row 1 is next; with row 1 ignored it is row 2, and below
  // 805 nothing is left.
  expect([before(25), before(25, cell(1, 0)), before(900)]).toEqual([cell(1, 0), cell(2, 0), null]);
});
