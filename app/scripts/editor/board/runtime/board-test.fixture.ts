import { afterEach } from 'vitest';
import type { EditorBoard } from '../../document/types';
import { editorGrid, gridCellAt } from '../../grid/cells';
import { openBoard } from './board.fixture';

const CELL_PX = 50;

/** Answers the function that opens a board for one test. The test page has no layout: cells are 50 px from 0,0. */
export function useBoard() {
  let opened: ReturnType<typeof openBoard> | undefined;
  afterEach(() => opened?.close());
  return (cells?: EditorBoard) => {
    opened = openBoard(cells);
    if (opened.held.boardDragView) {
      opened.held.boardDragView.cellFromPoint = (x, y) =>
        gridCellAt(editorGrid(document), Math.floor(y / CELL_PX), Math.floor(x / CELL_PX));
    }
    return opened;
  };
}

/** The mouse in the middle of a row and column, whole or not. */
export function mouse(
  target: EventTarget,
  type: string,
  r: number,
  c: number,
  init: PointerEventInit = {},
): void {
  const place = { clientX: (c + 0.5) * CELL_PX, clientY: (r + 0.5) * CELL_PX };
  const device = { pointerId: 1, pointerType: 'mouse', isPrimary: true };
  target.dispatchEvent(
    new PointerEvent(type, { bubbles: true, cancelable: true, ...device, ...place, ...init }),
  );
}
