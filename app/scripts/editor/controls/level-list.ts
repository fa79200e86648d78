/*
 * Treats the list of levels as rows of stops, so that a step of the keyboard or the controller
 * leads from one stop to another, and lets a level trade places with its neighbour. The rows are
 * read from the page anew at each step, since a redraw can replace them. Moving and reordering
 * both end in focus.set, which also selects the level landed on.
 */
import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import { levelsOf } from '../document/records';
import { clamp } from '../edges';
import { enclosing } from '../events';
import { levelRow, levelRows } from '../levels/rows';
import { findAll, findOne, isUsable, LEVEL_ITEM } from './elements';
import type { EditorFocus, NavigationState } from './focus';
import type { EditorGamepadPanelDeps } from './ports';
import type { Step } from './steps';

/** The focus in the list of levels. */
export interface LevelListControls {
  defaultFocus(): HTMLElement | null;
  move(step: Step): boolean;
  /** Takes the focused level one place up or down the list. */
  reorder(delta: -1 | 1): void;
}

export function createLevelListControls(
  deps: EditorGamepadPanelDeps,
  state: NavigationState,
  focus: EditorFocus,
): LevelListControls {
  const { document } = deps;
  const byKeyboard = () => state.navigationSource === 'keyboard';

  // The keyboard can stand on the row itself as well as on its buttons. The controller gets the
  // row only where no button is usable or the editor is read-only.
  function stopsOf(item: HTMLElement): HTMLElement[] {
    const buttons = deps._editorIsReadOnly() ? [] : findAll(item, '.ed-tree-btn').filter(isUsable);
    return byKeyboard() || buttons.length === 0 ? [item, ...buttons] : buttons;
  }

  const rowsOfStops = (): HTMLElement[][] =>
    [
      findAll(document, '#btn-add-level'),
      ...levelRows(document).map(stopsOf),
      findAll(document, '#btn-editor-save, #btn-editor-discard'),
    ]
      // A button that its own press has greyed out is still where the next step starts.
      .map((row) => row.filter((stop) => isUsable(stop) || stop === state.focused))
      .filter((row) => row.length > 0);

  return {
    defaultFocus() {
      const items = levelRows(document);
      const item = items.find(({ classList }) => classList.contains('active')) ?? items[0];
      if (!item) return document.getElementById('btn-add-level');
      return byKeyboard() || deps._editorIsReadOnly() ? item : (findOne(item, '.rename') ?? item);
    },

    move({ dx, dy }) {
      const rows = rowsOfStops();
      if (rows.length === 0) return false;
      const item = enclosing(state.focused, LEVEL_ITEM);
      const holdsFocus = (stop: HTMLElement) => stop === state.focused;
      // The focused element may not be among the stops, such as the row itself once the controller
      // takes over. Any stop inside the same item then identifies the row, and the column falls
      // back to 0.
      const current =
        rows.find((row) => row.some((stop) => holdsFocus(stop) || item?.contains(stop))) ?? rows[0];
      const column = Math.max(0, current.findIndex(holdsFocus));
      // A step down from column 2 into a row of two stops lands on column 1.
      const row = rows[clamp(rows.indexOf(current) + dy, 0, rows.length - 1)];
      return focus.set(row[clamp(column + dx, 0, row.length - 1)]);
    },

    reorder(delta) {
      const item = enclosing(state.focused, LEVEL_ITEM);
      if (!item || deps._editorIsReadOnly()) return;
      const levels = levelsOf(deps.currentWorld());
      const index = levels.findIndex(({ id }) => sameEditorLevelId(id, item.dataset.level));
      // Past either end there is no neighbour, so nothing changes.
      if (index < 0 || !levels[index + delta]) return;
      const [level] = levels.splice(index, 1);
      levels.splice(index + delta, 0, level);
      deps._editorRenumberLevels();
      deps._editorMarkDirty();
      deps._renderEditorLevels();
      // Drawing may have replaced the row, so it is looked up again by id.
      focus.set(levelRow(document, level.id) ?? null);
      deps.playCampaignPracticeAdvanceSound();
    },
  };
}
