import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import { findLevel } from '../document/records';
import { enclosing } from '../events';
import { CELL_MARK, type CellPlace, cellPlace, GRID_CELL_SELECTOR } from '../grid/cells';
import { levelRow } from '../levels/rows';
import { tileType } from '../palette/tiles';
import { findOne, isUsable, LEVEL_ITEM, PALETTE_TILE, removeMarks, SCROLLERS } from './elements';
import type { EditorGamepadPanelDeps } from './ports';
import { TOOLTIP_DELAY_MS } from './steps';
import { missionPlace } from './successor';
import type { EditorPanel } from './zones';

const FOCUS_MARK = CELL_MARK.cursor;
const CHILD_FOCUS_MARK = 'editor-gamepad-child-focus';
const REVEAL_MARGIN_PX = 18;

/** Where the keyboard and the controller, which share one focus, stand on the level screen. */
export interface NavigationState {
  /** Whichever moved the focus last. */
  navigationSource: 'keyboard' | 'gamepad';
  panel: EditorPanel;
  focused: HTMLElement | null;
  /** The last cell of the board that held the focus. */
  boardCell: CellPlace;
  readonly lastFocus: Map<EditorPanel, HTMLElement>;
  /** Of the last mission that held the focus, in the list. */
  missionPlace: number;
}

export interface EditorFocus {
  /** Landing on a level's row selects that level. */
  set(element: Element | null, options?: { focusDom?: boolean }): boolean;
  clear(): void;
  /** What stands for the element on the selected level's row; the element itself, if it is in no other row. */
  onSelectedLevel(element: HTMLElement): HTMLElement;
  /** The list of levels has been drawn anew, or another one selected there: the highlight goes with it. */
  renew(): void;
  /** Where the focus last was in the panel, if it can go back there. */
  remembered(panel: EditorPanel): HTMLElement | null;
}

function reveal(element: HTMLElement): void {
  const scroller = enclosing(element, SCROLLERS);
  if (!scroller) return;
  const view = scroller.getBoundingClientRect();
  const box = element.getBoundingClientRect();
  // Boxes are measured on the screen, while scrolling counts in pixels of the surface.
  const scale = scroller.offsetHeight ? view.height / scroller.offsetHeight : 1;
  const above = (view.top - box.top) / scale + REVEAL_MARGIN_PX;
  const below = (box.bottom - view.bottom) / scale + REVEAL_MARGIN_PX;
  if (above > 0) scroller.scrollTop -= above;
  else if (below > 0) scroller.scrollTop += below;
}

export function createEditorFocus(deps: EditorGamepadPanelDeps, state: NavigationState): EditorFocus {
  const { document } = deps;

  /** The level of the element's row, unless that is the selected one. */
  function otherLevelAt(element: HTMLElement) {
    const id = enclosing(element, LEVEL_ITEM)?.dataset.level;
    if (id === undefined || sameEditorLevelId(deps.currentLevel()?.levelId, id)) return null;
    return findLevel(deps.currentWorld(), id);
  }

  function onSelectedLevel(element: HTMLElement): HTMLElement {
    const selected = enclosing(element, LEVEL_ITEM) && deps.currentLevel();
    const row = selected && levelRow(document, selected.levelId);
    if (!row || row.contains(element)) return element;
    const action = ['.rename', '.hint'].find((selector) => element.matches(selector));
    const successor = action ? findOne(row, action) : row;
    return isUsable(successor) && successor ? successor : element;
  }

  /** Selecting may draw the list again. */
  function selectLevelAt(element: HTMLElement): HTMLElement {
    const level = otherLevelAt(element);
    if (!level) return element;
    deps._editorSelectLevel(deps.currentWorldId(), level.id);
    return onSelectedLevel(element);
  }

  function clear(): void {
    deps.gridView()?.clearCursorPreview();
    deps._clearEditorGamepadTooltip();
    if (deps.blockTooltipTarget()?.classList.contains(FOCUS_MARK))
      deps._hideEditorBlockTooltip({ immediate: true });
    const screen = document.getElementById('editor-screen');
    if (screen) removeMarks(screen, FOCUS_MARK, CHILD_FOCUS_MARK);
    state.focused = null;
  }

  function mark(element: HTMLElement): void {
    state.focused = element;
    state.lastFocus.set(state.panel, element);
    element.classList.add(FOCUS_MARK);
    enclosing(element, LEVEL_ITEM)?.classList.add(CHILD_FOCUS_MARK);
    if (!element.hasAttribute('tabindex')) element.tabIndex = -1;
    state.missionPlace = missionPlace(element);

    const cell = enclosing(element, GRID_CELL_SELECTOR);
    if (!cell) return;
    state.boardCell = cellPlace(cell);
    deps.recentController()?.setAnchor(cell);
    deps.gridView()?.setCursorPreview(cell);
  }

  function explain(element: HTMLElement): void {
    if (state.panel === 'blocks' && element.matches(PALETTE_TILE)) {
      const data = deps._editorBlockTooltipData(tileType(element));
      deps._showEditorBlockTooltip(element, data, { delayMs: TOOLTIP_DELAY_MS, controller: true });
    } else {
      deps._scheduleEditorGamepadTooltip(element);
    }
  }

  const set: EditorFocus['set'] = (wanted, { focusDom = true } = {}) => {
    if (!isUsable(wanted)) return false;
    const element = selectLevelAt(wanted as HTMLElement);
    clear();
    mark(element);
    reveal(element);
    if (focusDom) element.focus({ preventScroll: true });
    explain(element);
    return true;
  };

  return {
    clear,
    set,

    onSelectedLevel,

    renew() {
      const { focused } = state;
      const successor = focused && onSelectedLevel(focused);
      if (successor !== focused) set(successor, { focusDom: focused === document.activeElement });
    },

    remembered(panel) {
      const element = state.lastFocus.get(panel);
      // Going back to a row would undo the choice of level made since, by mouse or by shortcut.
      return element && isUsable(element) && !otherLevelAt(element) ? element : null;
    },
  };
}
