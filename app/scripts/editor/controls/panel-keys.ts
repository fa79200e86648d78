/*
 * Decides which key presses steer the highlight on the level screen, and carries them out there.
 * `isNavigationKey` is the filter; the function that `createPanelKeys` returns doesn't repeat its
 * test, so a press that belongs to a field must be ruled out before it runs. That function first
 * brings the highlight in line with the page's focus, then steps or acts by whichever panel is
 * current. Its calls on `panels` can change the `state` it reads, so the order of its steps
 * matters.
 */
import { hasModifier } from '../../runtime/dialog-keys';
import { isControllerKeyEvent } from '../../runtime/gameplay-keys';
import { enclosing } from '../events';
import type { BoardCursor } from './board-cursor';
import { isInSight } from './elements';
import type { NavigationState } from './focus';
import type { EditorPanels } from './panels';
import type { EditorGamepadPanelDeps } from './ports';
import type { Step } from './steps';

const ARROWS: ReadonlyMap<string, Step> = new Map([
  ['ArrowLeft', { dx: -1, dy: 0 }],
  ['ArrowRight', { dx: 1, dy: 0 }],
  ['ArrowUp', { dx: 0, dy: -1 }],
  ['ArrowDown', { dx: 0, dy: 1 }],
]);
const ACTION_KEYS = new Set(['Tab', 'Enter', ' ', 'Delete', 'x', 'X']);

const LONG_TEXT = 'textarea, [contenteditable="true"]';

/** Tab leaves any field, up and down leave one of a single line, and a slider has all four arrows stepped for it. */
function belongsToField({ key, target }: KeyboardEvent): boolean {
  const field = enclosing(target, `input, select, ${LONG_TEXT}`);
  if (!field || key === 'Tab') return false;
  const step = ARROWS.get(key);
  if (!step || field.matches(LONG_TEXT)) return true;
  // Left and right stay with a text input or a list, but not with a slider or number field, whose
  // value the panels step. Up and down have `dx` 0 and so leave the field.
  return step.dx !== 0 && !field.matches('[type="range"], [type="number"]');
}

export const isNavigationKey = (event: KeyboardEvent): boolean =>
  (ARROWS.has(event.key) || ACTION_KEYS.has(event.key)) &&
  !isControllerKeyEvent(event) &&
  !hasModifier(event) &&
  !belongsToField(event);

/** Acts on a navigation key. The function answers false for one that is left to the shortcuts. */
export function createPanelKeys(
  deps: EditorGamepadPanelDeps,
  { state, panels, cursor }: { state: NavigationState; panels: EditorPanels; cursor: BoardCursor },
): (event: KeyboardEvent) => boolean {
  function takeStep(step: Step, extend: boolean): void {
    if (state.panel === 'board') {
      const leavesBoard = step.dy < 0 && !extend && !cursor.hasSelection() && cursor.isOnTopRow();
      if (leavesBoard) panels.enter({ panel: 'toolbar' });
      else cursor.move(step, { extend });
    } else if (state.panel === 'toolbar' && step.dy > 0) {
      // Each press down goes one stop further through the lock's row; when no stop is left there,
      // the answer is false and the board is entered.
      if (!panels.moveDownToLock()) panels.enter({ panel: 'board' });
    } else {
      panels.move(step);
    }
  }

  // `x` and `X` share the last branch with Space: all three toggle the cell's selection, but only
  // Space activates the cell when that fails or there is no grid view.
  function actOnCell(key: string): void {
    const cell = cursor.focusedCell();
    if (key === 'Delete') cursor.remove(cell);
    else if (key === 'Enter') cursor.activate(cell);
    else if (!deps.gridView()?.selectCell(cell, { toggle: true }) && key === ' ') cursor.activate(cell);
  }

  return ({ key, target, repeat, shiftKey }) => {
    // Read before adoption or `enter` can move the focus, since Enter and Space later compare it
    // with the control that is focused by then.
    const before = state.focused ?? state.lastFocus.get(state.panel);
    const isAdopted = panels.adoptKeyboardFocus(target);
    if (!isAdopted && !panels.isHighlighted()) panels.enter({ panel: state.panel });
    if (key === 'Tab') {
      if (!repeat) panels.cycle(shiftKey ? -1 : 1);
      return true;
    }
    if (!isInSight(state.focused)) panels.enter({ panel: state.panel });

    const step = ARROWS.get(key);
    if (step) {
      takeStep(step, shiftKey);
    } else if (state.panel === 'board') {
      if (!repeat) actOnCell(key);
    } else if (key === 'Enter' || key === ' ') {
      // A press that was meant for a control that has gone must not reach the one that took over.
      if (!repeat && (isAdopted || !before || before === state.focused)) panels.activateFocused();
    } else {
      return false;
    }
    return true;
  };
}
