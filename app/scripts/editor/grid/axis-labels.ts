/*
 * Draws the numbers along the board's edges, replacing the old labels at each call and passing
 * over a container that the page lacks. Whether a row is open is asked only while drawing, so the
 * rows must be drawn again when that changes.
 */
import { BOARD_ROWS } from '../../rules/board-tuning';
import { EDITOR_SECRET_REWARD_ROW } from '../document/limits';

function label(document: Document, number: number, locked = false): HTMLElement {
  const element = document.createElement('span');
  element.className = 'editor-axis-label';
  element.classList.toggle('locked-axis', locked);
  element.textContent = String(number);
  return element;
}

/** Rows count from the floor up, as a player sees the stack grow. */
export function drawRowLabels(document: Document, canPlaceAtRow: (row: number) => boolean): void {
  for (const id of ['editor-row-labels', 'editor-row-labels-right']) {
    // Built anew for each side, since an element can have only one parent. With ten rows, row 0 at
    // the top would be labelled 10 and row 9 would be labelled 1.
    const labels = Array.from({ length: BOARD_ROWS }, (_, row) =>
      label(document, BOARD_ROWS - row, !canPlaceAtRow(row)),
    );
    // Only the secret layout opens the top row.
    labels[EDITOR_SECRET_REWARD_ROW]?.classList.toggle(
      'reward-axis',
      canPlaceAtRow(EDITOR_SECRET_REWARD_ROW),
    );
    document.getElementById(id)?.replaceChildren(...labels);
  }
}

export function drawColumnLabels(document: Document, cols: number): void {
  const labels = Array.from({ length: cols }, (_, col) => label(document, col + 1));
  document.getElementById('editor-col-labels')?.replaceChildren(...labels);
}
