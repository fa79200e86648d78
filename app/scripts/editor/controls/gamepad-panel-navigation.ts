import { BOARD_ROWS } from '../../rules/board-tuning';
import { PAD_BUTTON } from '../../runtime/gamepad-layout';
import { isLevelScreenShown } from '../../runtime/start-screen';
import { createBoardCursor } from './board-cursor';
import { createBoardGestures, type FaceButtons, leanOf } from './board-gestures';
import { findOne, isUsable, openAssetPicker } from './elements';
import { createEditorFocus, type NavigationState } from './focus';
import { createLevelListControls } from './level-list';
import { createPanelKeys, isNavigationKey } from './panel-keys';
import { createEditorPanels } from './panels';
import type { EditorGamepadPanelDeps } from './ports';
import { dueStep, resetRepeat } from './steps';
import type { EditorPanel } from './zones';

/** The level screen without a pointer: one focus, moved by the controller and by the keyboard. */
export interface EditorGamepadPanelNavigation {
  /** One frame of the controller, which an open dialog gets first. True when it was taken. */
  handle(pad: Gamepad, now: number): boolean;
  /** True when the key was taken; stopping the event is left to the caller. */
  handleKeyboard(event: KeyboardEvent): boolean;
  /** Hides the highlight: the mouse has taken over. */
  usePointer(): void;
  /** Whether the level screen is open for editing. */
  isOpen(): boolean;
  isUsable(element: Element | null): boolean;
  /** Without `focusDom`, the page's own focus stays where it is. */
  setFocus(element: Element | null, options?: { focusDom?: boolean }): boolean;
  /** Steps a slider, a number field or a list; false for anything else. */
  adjustControl(element: Element | null, direction: number): boolean;
  clearLastFocus(panel: EditorPanel): void;
  /** To be called when the level list or the board has been drawn anew, a shortcut has selected another level, or the design has changed. */
  renewHighlight(): void;
  reset(): void;
}

const isInUse = ({ buttons, axes }: Gamepad): boolean =>
  buttons.some(({ pressed }) => pressed) || axes.some((axis) => leanOf(axis) !== 0);

export function createEditorGamepadPanelNavigation(
  deps: EditorGamepadPanelDeps,
): EditorGamepadPanelNavigation {
  const { document } = deps;
  const state: NavigationState = {
    navigationSource: 'keyboard',
    panel: 'levels',
    focused: null,
    boardCell: { r: BOARD_ROWS - 1, c: 0 },
    lastFocus: new Map(),
    missionPlace: -1,
  };
  /** The controller or the keyboard has been used since the level screen opened. */
  let engaged = false;
  /** The controller opened the world, and wants to see where it stands once that is loaded. */
  let isAwaited = false;

  const focus = createEditorFocus(deps, state);
  const levels = createLevelListControls(deps, state, focus);
  const cursor = createBoardCursor(deps, state, focus);
  const gestures = createBoardGestures(deps, cursor);
  const panels = createEditorPanels(deps, { state, focus, levels, cursor, letGo: gestures.letGo });
  const takeKey = createPanelKeys(deps, { state, panels, cursor });

  const isOpen = () => isLevelScreenShown(document) && !deps.isPlaytest() && !deps.isRunning();

  /** The screen has no levels to stand on yet, and nobody sees it. */
  const isLoading = () => findOne(document, '#start-screen.editor-loading') !== null;

  const isBlocked = () =>
    deps._editorTutorialIsOpen() ||
    findOne(document, '#editor-json-import-dialog.open') !== null ||
    deps._hasBlockingOverlayOpen();

  function disengage(): void {
    panels.hideHighlight();
    engaged = false;
    isAwaited = false;
  }

  /** Answers false when the highlight comes back on another control than the one that it has left. */
  function wakeForController(): boolean {
    state.navigationSource = 'gamepad';
    if (!engaged) {
      engaged = true;
      state.boardCell = { r: BOARD_ROWS - 1, c: Math.floor(deps.visibleCols() / 2) };
      panels.enter({ panel: 'levels' });
    } else if (!panels.isHighlighted()) {
      const before = state.lastFocus.get(state.panel);
      panels.enter({ panel: state.panel });
      return !before || before === state.focused;
    }
    return true;
  }

  function readFaceButtons(pad: Gamepad): FaceButtons {
    const wasReleased = (button: number) =>
      Boolean(deps.previousButtons()[button]) && !deps._gamepadButtonPressed(pad, button);
    // Asking for an edge makes the device session forget the last frame, so that comes last.
    return {
      aReleased: wasReleased(PAD_BUTTON.a),
      xReleased: wasReleased(PAD_BUTTON.x),
      aPressed: deps._gamepadButtonEdge(pad, PAD_BUTTON.a),
    };
  }

  function reorder(delta: -1 | 1): void {
    if (state.panel === 'levels') levels.reorder(delta);
    else if (state.panel === 'configuration') panels.reorderMission(delta);
  }

  /** True when a button has ended the frame. */
  function takeButtons(pad: Gamepad, now: number, isExpected: boolean): boolean {
    const wentDown = (button: number) => deps._gamepadButtonEdge(pad, button);
    const face = readFaceButtons(pad);
    const onBoard = state.panel === 'board';

    const [l1, l2, r1, r2] = [PAD_BUTTON.l1, PAD_BUTTON.l2, PAD_BUTTON.r1, PAD_BUTTON.r2].map(wentDown);
    if (l1 || l2 || r1 || r2) {
      panels.cycle(l1 || l2 ? -1 : 1);
      deps.playCampaignPracticeAdvanceSound();
      resetRepeat(deps);
      return true;
    }
    if (wentDown(PAD_BUTTON.b)) {
      gestures.dropHolds();
      deps._dispatchGamepadKey('Escape');
      return true;
    }
    if (wentDown(PAD_BUTTON.x)) {
      if (!onBoard) {
        reorder(-1);
        return true;
      }
      gestures.startXHold(now);
    }
    if (wentDown(PAD_BUTTON.y)) {
      if (onBoard) gestures.openRecentBlocks(cursor.focusedCell());
      else reorder(1);
      return true;
    }
    if (onBoard) return gestures.handle(pad, now, face);
    // A press that was meant for a control that has gone only shows the one that took over.
    if (face.aPressed && isExpected) panels.activateFocused();
    return face.aPressed;
  }

  function takeDirection(pad: Gamepad, now: number): void {
    const step = dueStep(deps, deps._gamepadPrimaryAxis(pad), now);
    if (!step) return;
    const moved =
      state.panel === 'board' ? cursor.move(step, { grab: gestures.isCarrying(pad) }) : panels.move(step);
    if (moved) deps.playCampaignPracticeAdvanceSound();
  }

  return {
    isOpen,
    isUsable,
    setFocus: focus.set,
    adjustControl: panels.adjustControl,
    clearLastFocus: (panel) => void state.lastFocus.delete(panel),

    handle(pad, now) {
      if (deps.handleGamepadEditorModalInput(pad, now)) return true;
      if (!isOpen()) {
        // From a test of the level, the designer comes back to where he was.
        if (!deps.isPlaytest()) {
          if (engaged) disengage();
        } else if (panels.isHighlighted()) panels.hideHighlight();
        return false;
      }
      if (isBlocked()) return false;
      if (isLoading()) {
        isAwaited = document.body.classList.contains('gamepad-active');
        if (deps._gamepadButtonEdge(pad, PAD_BUTTON.b)) deps._dispatchGamepadKey('Escape');
        return true;
      }
      const isExpected = !(isAwaited || isInUse(pad)) || wakeForController();
      isAwaited = false;
      if (engaged && !takeButtons(pad, now, isExpected)) takeDirection(pad, now);
      return true;
    },

    handleKeyboard(event) {
      if (!isNavigationKey(event) || !isOpen() || isBlocked()) return false;
      if (openAssetPicker(document) || findOne(document, '.editor-recent-popup')) return false;
      state.navigationSource = 'keyboard';
      engaged = true;
      gestures.letGo();
      return takeKey(event);
    },

    renewHighlight() {
      if (isOpen() && !isBlocked()) panels.renew();
      else focus.renew();
      cursor.renew();
    },

    usePointer() {
      isAwaited = false;
      if (!isOpen() || !panels.isHighlighted()) return;
      panels.hideHighlight();
      resetRepeat(deps);
    },

    reset() {
      disengage();
      state.lastFocus.clear();
      state.panel = 'levels';
      state.navigationSource = 'keyboard';
    },
  };
}
