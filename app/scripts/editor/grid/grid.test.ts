// @vitest-environment happy-dom
import { describe, expect, it } from 'vitest';
import { openGrid } from './grid.fixture';

const texts = (selector: string) =>
  [...document.querySelectorAll(selector)].map((label) => label.textContent);
const count = (selector: string) => document.querySelectorAll(selector).length;
/**
 * Sends a PointerEvent for the drag types too, so the handlers meet a drag event without a
 * dataTransfer. The detail of 1 marks a real press, whereas a browser reports 0 for a scripted
 * click().
 */
const fire = (element: Element | null, type: string, clientX = 0) =>
  element?.dispatchEvent(
    new PointerEvent(type, { bubbles: true, cancelable: true, clientX, pointerId: 1, detail: 1 }),
  );

describe('the grid', () => {
  it('numbers the rows from the floor and draws only known blocks', () => {
    openGrid({ '13,0': 'circle', '13,1': 'from-the-future' });
    expect(texts('#editor-row-labels .locked-axis')).toEqual(['14', '13', '12', '11']);
    // Fourteen rows of eight columns give 112 cells, and the four locked rows give 32. The unknown
    // block on 13,1 is not counted as filled.
    expect([count('.editor-cell'), count('.locked'), count('.filled')]).toEqual([112, 32, 1]);
  });

  it('takes a block by double click and paints it by click, unless the click ends something else', () => {
    const { cell, boards, held, state } = openGrid({ '13,0': { type: 'brick', brickColor: 'green' } });
    fire(cell(13, 0), 'dblclick');
    // With this flag set, the click on 13,1 places nothing, yet the next one on 13,2 paints, so
    // the flag costs a single click.
    held.selected = true;
    fire(cell(13, 1), 'click');
    fire(cell(13, 2), 'click');
    state.recentSuppressClickUntil = 1001;
    fire(cell(13, 3), 'click');
    expect(Object.keys(boards.boardCells())).toEqual(['13,0', '13,2']);
    // A controller's press is no end of a drag.
    cell(13, 4).click();
    expect(Object.keys(boards.boardCells())).toEqual(['13,0', '13,2', '13,4']);
    expect(boards.boardCells()['13,2']).toEqual({ type: 'brick', brickColor: 'green' });
  });

  // Each pass is a whole drag that ends outside any cell. The first lifts the potion and leaves
  // the brick, the second removes the brick, and two undos bring both back.
  it('throws away first the reward, then the brick, one undo step each', () => {
    const brick = { type: 'brick', brickColor: 'green' };
    const { cell, boards, timers, history } = openGrid({ '13,0': { ...brick, hiddenReward: 'potion' } });
    for (const left of [brick, undefined]) {
      fire(cell(13, 0), 'dragstart');
      // Runs the delayed part of the drag start by hand. Without it the potion would still be in
      // the brick at dragend.
      timers.pop()?.();
      fire(cell(13, 0), 'dragend');
      expect(boards.boardCells()['13,0']).toEqual(left);
    }
    history.undo();
    history.undo();
    expect(boards.boardCells()['13,0']).toEqual({ ...brick, hiddenReward: 'potion' });
  });

  it("marks a black hole's square for as long as it stands", () => {
    const { cell, operations } = openGrid({ '10,3': { type: 'black_hole', blackHoleSize: 3 } });
    // A size of 3 covers nine squares around 10,3. The hole's own square is not marked as
    // occupied, which leaves eight.
    expect([count('.black-hole-occupied'), cell(9, 2).dataset.blackHoleOwner]).toEqual([8, '10,3']);
    operations.removeBlock(10, 3);
    expect(count('[data-black-hole-owner]')).toBe(0);
  });

  // In the secret layout the steel of the normal one disables 13,0 and no hints appear. Back in
  // the normal layout the circle yields one clue and the goldbag one reward preview, and both
  // vanish outside a campaign.
  it('shows each layout faintly in the other, in a campaign only', () => {
    const { put, presenter, screen, cell } = openGrid({ '13,0': 'steel' });
    const hints = () => [count('.secret-pattern-clue'), count('.editor-secret-reward-preview')];
    Object.assign(screen, { campaign: true, secret: true });
    presenter.render();
    put(0, 1, 'goldbag');
    put(5, 1, 'circle');
    expect([cell(13, 0).getAttribute('aria-disabled'), ...hints()]).toEqual(['true', 0, 0]);
    screen.secret = false;
    presenter.render();
    expect(hints()).toEqual([1, 1]);
    screen.campaign = false;
    presenter.render();
    expect(hints()).toEqual([0, 0]);
  });
});

describe('the width', () => {
  it('stops at the blocks, and at three columns', () => {
    const { columns, commands, level } = openGrid({ '13,2': 'bomb', '13,4': 'bomb' });
    const minimums = () => [columns.minimumForCurrentCells('left'), columns.minimumForCurrentCells('right')];
    // Of eight columns, two are free to the left of column 2, which leaves 6. From the right,
    // everything beyond column 4 can go, which leaves 5.
    expect(minimums()).toEqual([6, 5]);
    commands.clearBoard();
    expect(minimums()).toEqual([3, 3]);
    columns.setFromUI(0);
    expect(level()?.cols).toBe(3);
  });

  it('follows the left handle in both designs, as one undo step', () => {
    const { handles, boards, level, history, screen } = openGrid({ '10,0': 'bomb' });
    Object.assign(screen, { campaign: true, scope: 'all' });
    const handle = document.querySelector('[data-cols-side="left"]');
    handles.bind();
    // The second call is deliberate: binding twice must not resize twice or add a second undo
    // step.
    handles.bind();
    fire(handle, 'pointerdown', 500);
    fire(handle, 'pointermove', 473);
    // A pull of 27 pixels changes nothing yet. The later pull of 100 pixels adds two columns,
    // taking 8 to 10.
    expect(level()?.cols).toBe(8);
    fire(handle, 'pointermove', 472);
    fire(handle, 'pointermove', 400);
    fire(handle, 'pointerup', 400);
    fire(handle, 'pointermove', 0);
    expect([level()?.cols, level()?.coopConfig?.cols]).toEqual([10, 10]);
    // Columns added on the left shift the blocks, so the bomb moves from column 0 to 2 in each
    // mode's cells.
    for (const mode of boards.modes()) expect(boards.cellsForMode(level(), mode)).toEqual({ '10,2': 'bomb' });
    history.undo();
    // canUndo being false after a single undo proves that the several moves were stored as one
    // step.
    expect([level()?.cols, boards.boardCells(), history.canUndo()]).toEqual([8, { '10,0': 'bomb' }, false]);
  });

  it('ends the typing of a name when a handle is taken, so that the keys undo again', () => {
    const { handles } = openGrid();
    document.body.insertAdjacentHTML('beforeend', '<input id="name">');
    const field = document.querySelector<HTMLInputElement>('#name');
    field?.focus();
    handles.bind();
    fire(document.querySelector('[data-cols-side="right"]'), 'pointerdown', 0);
    expect(document.activeElement).toBe(document.body);
    // The tests share one document, so the field has to go before the next one runs.
    field?.remove();
  });

  it('lets go of the handle when another level opens on the way', () => {
    const { handles, level, screen, session } = openGrid();
    session.currentWorld?.levels?.push({ id: 'next', cols: 8 });
    const handle = document.querySelector('[data-cols-side="right"]');
    handles.bind();
    fire(handle, 'pointerdown', 0);
    fire(handle, 'pointermove', 54);
    screen.levelId = 'next';
    // This move arrives after the level has changed. It must leave the newly opened level at 8
    // columns and end the drag.
    fire(handle, 'pointermove', 108);
    expect([level()?.cols, handle?.classList.contains('dragging')]).toEqual([8, false]);
  });

  // In the first case a ninth column on the left would shift the bomb from column 9 to 10, so the
  // width stays 8. In the second, seven columns still hold the hole on columns 4 to 6, but six
  // would push it onto 3 to 5, over the bomb.
  it.each([
    ['push a block off the board', { '13,9': 'bomb' }, 9, 'left', 8],
    [
      'push a black hole over a block',
      { '10,5': { type: 'black_hole', blackHoleSize: 3 }, '10,3': 'bomb' },
      6,
      'right',
      7,
    ],
  ] as const)('stops where the change would %s', (_name, board, cols, side, reached) => {
    const { columns, level } = openGrid(board);
    columns.setFromUI(cols, { side });
    expect(level()?.cols).toBe(reached);
  });
});
