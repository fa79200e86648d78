import { clamp } from '../edges';
import { enclosing } from '../events';
import { GRID_CELL_SELECTOR } from '../grid/cells';
import { tileType } from '../palette/tiles';
import type { BoardCursor } from './board-cursor';
import {
  COLUMN_HANDLE,
  findAll,
  findOne,
  isInSight,
  isUsable,
  LEVEL_ITEM,
  MISSION_CHIP,
  MISSION_MODE_TAB,
  PALETTE_TILE,
  removeMarks,
  SCROLLERS,
  SIDE_TAB,
  SPECIAL_LOCK,
  SPECIAL_TILE,
} from './elements';
import type { EditorFocus, NavigationState } from './focus';
import type { LevelListControls } from './level-list';
import type { EditorGamepadPanelDeps } from './ports';
import { type DetourWeights, nearestAhead, type Step } from './steps';
import { successorOf } from './successor';
import { isValueControl, stepControl } from './value-controls';
import {
  type EditorPanel,
  handleSelector,
  handleSide,
  isSidePanel,
  LOCK_ROW,
  nextZone,
  PANEL_ROOTS,
  panelOf,
  type SidePanel,
  type Zone,
} from './zones';

const SCREEN_MARK = 'controller-editor-active';
const PANEL_MARK = 'editor-gamepad-panel-active';
const COLUMNS_MARK = 'editor-gamepad-columns-active';
const DETOUR: DetourWeights = { cross: 1.65, excess: 1.9 };

const inside = (root: string, ...selectors: string[]) => selectors.map((part) => `${root} ${part}`).join();
const CONTROLS = ['button', 'input', 'select', 'textarea'];
const TABS = inside('#editor-screen', SIDE_TAB);

/** The word that the world is locked, and the way out that opens beneath it. */
const LOCK = inside(LOCK_ROW, '[tabindex]', 'button');

/** Where the focus can stand in each panel. */
const STOPS: Readonly<Record<EditorPanel, string>> = {
  levels: `#btn-add-level, ${LEVEL_ITEM}`,
  board: GRID_CELL_SELECTOR,
  columns: COLUMN_HANDLE,
  blocks: `${TABS}, ${inside('#editor-tab-palette', ...CONTROLS, PALETTE_TILE)}`,
  configuration: `${TABS}, ${inside('#editor-tab-config', ...CONTROLS, MISSION_CHIP, SPECIAL_TILE, SPECIAL_LOCK)}`,
  toolbar: `#btn-world-settings, ${inside('#editor-board-toolbar', 'button', 'summary')}, ${LOCK}`,
};

const FIRST_SETTING = inside(
  '#editor-tab-config',
  ...['button', 'input', 'select'].map((control) => `${control}:not(:disabled)`),
  MISSION_CHIP,
  SPECIAL_TILE,
);

export interface PanelParts {
  state: NavigationState;
  focus: EditorFocus;
  levels: LevelListControls;
  cursor: BoardCursor;
  /** Forgets the buttons that are held on the board, and what they carry there. */
  letGo(): void;
}

/** The level screen's panels: which one is current, and what the focus does in it. */
export interface EditorPanels {
  isHighlighted(): boolean;
  hideHighlight(): void;
  enter(zone: Zone): void;
  cycle(delta: -1 | 1): void;
  /** Brings the highlight to where the page's own focus is. False when that lies in no panel. */
  adoptKeyboardFocus(target: EventTarget | null): boolean;
  move(step: Step): boolean;
  /** Down from the toolbar lies the lock of a published world. False where there is none, or nothing more of it. */
  moveDownToLock(): boolean;
  adjustControl(element: Element | null, direction: number): boolean;
  activateFocused(): void;
  /** Takes the focused mission one place up or down its list. */
  reorderMission(delta: -1 | 1): void;
  /** What held the focus may have been taken away, drawn anew or moved out of sight. */
  renew(): void;
}

export function createEditorPanels(deps: EditorGamepadPanelDeps, parts: PanelParts): EditorPanels {
  const { document, window } = deps;
  const { state, focus, levels, cursor } = parts;
  const find = (selector: string) => findOne(document, selector);
  const screen = () => document.getElementById('editor-screen');
  const isHighlighted = () => screen()?.classList.contains(SCREEN_MARK) ?? false;
  const sidePanel = (): SidePanel =>
    find(`${SIDE_TAB}.active[data-tab="palette"]`) && !deps._editorIsReadOnly() ? 'blocks' : 'configuration';

  const defaultFocus: Record<EditorPanel, () => HTMLElement | null> = {
    levels: levels.defaultFocus,
    board: cursor.defaultFocus,
    columns: () => find(handleSelector('right')) ?? find(COLUMN_HANDLE),
    blocks: () => find(`#editor-palette ${PALETTE_TILE}.selected`) ?? find(`#editor-palette ${PALETTE_TILE}`),
    configuration: () => find(FIRST_SETTING) ?? find(`${SIDE_TAB}[data-tab="config"]`),
    toolbar: () => find('#btn-editor-play-world') ?? find('#editor-board-toolbar button:not(:disabled)'),
  };

  function hideHighlight(): void {
    removeMarks(document, SCREEN_MARK, PANEL_MARK, COLUMNS_MARK);
    focus.clear();
    parts.letGo();
  }

  /** Makes the panel the current one, with nothing focused in it yet. */
  function highlight(wanted: EditorPanel): void {
    const onlyEdits = wanted === 'columns' || wanted === 'blocks';
    const panel = onlyEdits && deps._editorIsReadOnly() ? 'configuration' : wanted;
    hideHighlight();
    state.panel = panel;
    if (panel !== 'board') deps.gridView()?.finishSelectionExtension();
    screen()?.classList.add(SCREEN_MARK);
    const root = find(PANEL_ROOTS[panel]);
    root?.classList.add(PANEL_MARK);
    root?.classList.toggle(COLUMNS_MARK, panel === 'columns');
    if (isSidePanel(panel)) deps._editorSwitchTab(panel === 'blocks' ? 'palette' : 'config');
  }

  /** For a control that can't take the focus now, as the potion's tile once the level has its potion. */
  function nextTo(element: HTMLElement | null): HTMLElement | null {
    const stops = findAll(document, STOPS[state.panel]);
    const at = element ? stops.indexOf(element) : -1;
    return (
      stops.slice(at + 1).find(isUsable) ?? stops.slice(0, Math.max(0, at)).reverse().find(isUsable) ?? null
    );
  }

  function enter({ panel, side }: Zone): void {
    highlight(panel);
    const handle = side && state.panel === 'columns' ? find(handleSelector(side)) : null;
    const wanted = handle ?? focus.remembered(state.panel) ?? defaultFocus[state.panel]();
    if (!focus.set(wanted)) focus.set(nextTo(wanted));
  }

  const adjustControl: EditorPanels['adjustControl'] = (element, direction) =>
    stepControl(element, direction, () => deps.playCampaignPracticeAdvanceSound());

  function moveFreely(selector: string, step: Step): boolean {
    const { focused } = state;
    // A control that its own press has greyed out is still where the next step starts.
    const stops = findAll(document, selector).filter(
      (stop) => isUsable(stop) || (stop === focused && isInSight(stop)),
    );
    if (stops.length === 0) return false;
    const start = stops.find((stop) => stop === focused) ?? stops[0];
    const neighbour = stops[clamp(stops.indexOf(start) + (step.dx || step.dy), 0, stops.length - 1)];
    // What has been scrolled away lies behind the tabs, and still comes before them.
    const beside = stops.filter((stop) => stop.closest(SCROLLERS) === start.closest(SCROLLERS));
    const ahead = nearestAhead(start, beside, step, DETOUR) ?? nearestAhead(start, stops, step, DETOUR);
    focus.set(ahead ?? neighbour);
    return true;
  }

  /** On the missions' two tabs, a step sideways is the choice itself. */
  function chooseMissionMode(dx: number): boolean {
    const tab = find(`[data-mission-mode="${dx < 0 ? 'single' : 'coop'}"]`);
    tab?.click();
    return focus.set(tab);
  }

  function press(element: HTMLElement): void {
    if (element.matches(PALETTE_TILE)) {
      deps._editorSetLastDragged(tileType(element));
    } else if (element.matches(SPECIAL_TILE)) {
      element.dispatchEvent(new window.MouseEvent('dblclick', { bubbles: true }));
    } else {
      element.click();
    }
    deps.playMenuConfirmSound();
  }

  return {
    isHighlighted,
    hideHighlight,
    enter,
    adjustControl,

    cycle(delta) {
      const from = { panel: state.panel, side: handleSide(state.focused) };
      enter(nextZone(from, delta, { sidePanel: sidePanel(), readOnly: deps._editorIsReadOnly() }));
    },

    adoptKeyboardFocus(target) {
      const element = enclosing(target, '#editor-screen *');
      const panel = element && panelOf(element, sidePanel());
      if (!panel) return false;
      const isElsewhere = panel !== state.panel || !isHighlighted();
      if (isUsable(element)) {
        // Not by way of the panel's default focus: that would take the page's focus off the element.
        if (isElsewhere) highlight(panel);
        // The page's focus may have stayed on a row when a shortcut went on to another level.
        focus.set(focus.onSelectedLevel(element), { focusDom: false });
      } else if (isElsewhere) {
        enter({ panel });
      }
      return true;
    },

    move(step) {
      const { panel, focused } = state;
      if (panel === 'levels') return levels.move(step);
      if (panel === 'board') return cursor.move(step);
      if (panel === 'columns') return cursor.moveColumns(step);
      if (step.dx && isUsable(focused) && focused?.matches(MISSION_MODE_TAB))
        return chooseMissionMode(step.dx);
      if (isSidePanel(panel) && isUsable(focused) && adjustControl(focused, step.dx)) return true;
      return moveFreely(STOPS[panel], step);
    },

    moveDownToLock() {
      const lock: (Element | null)[] = findAll(document, LOCK).filter(isUsable);
      return focus.set(lock[lock.indexOf(state.focused) + 1] ?? null);
    },

    activateFocused() {
      const element = state.focused;
      if (!element || !isUsable(element) || isValueControl(element)) return;
      if (deps._isVirtualKeyboardTextTarget(element)) {
        element.focus({ preventScroll: true });
        if (state.navigationSource === 'gamepad') deps._openVirtualKeyboard(element);
      } else if (element.matches(SIDE_TAB)) {
        // The other tab leads away from this panel: no place to come back to.
        if (!element.classList.contains('active')) state.lastFocus.delete(state.panel);
        enter({ panel: element.dataset.tab === 'palette' ? 'blocks' : 'configuration' });
        if (state.navigationSource === 'gamepad') deps.playCampaignPracticeAdvanceSound();
      } else if (element.matches(MISSION_CHIP)) {
        findOne(element, '.chip-edit:not(:disabled)')?.click();
      } else {
        press(element);
      }
    },

    reorderMission(delta) {
      const chip = enclosing(state.focused, MISSION_CHIP);
      const neighbour = delta < 0 ? chip?.previousElementSibling : chip?.nextElementSibling;
      if (!chip || !neighbour?.matches(MISSION_CHIP) || deps._editorIsReadOnly()) return;
      if (delta < 0) neighbour.before(chip);
      else neighbour.after(chip);
      deps._editorMarkDirty();
      focus.set(chip);
      deps.playCampaignPracticeAdvanceSound();
    },

    renew() {
      const { panel, focused, missionPlace } = state;
      if (!focused || !(panel === 'toolbar' || isSidePanel(panel))) return focus.renew();
      const active = document.activeElement;
      const focusDom = active === document.body || !isUsable(active);
      if (isInSight(focused)) {
        if (focusDom) focus.set(focused);
      } else {
        // A lock is opened in order to go on with the level, and the button before it deletes that.
        const successor = focused.matches(LOCK)
          ? defaultFocus.toolbar()
          : successorOf(focused, findAll(document, STOPS[panel]), missionPlace);
        focus.set(successor, { focusDom });
      }
    },
  };
}
