// Loads with the game, long before the editor does: take nothing but types from the editor here.
import type { ControllerInputState } from '../../input/gamepad/controller-input-state';
import type { EditorGamepadModal } from '../../input/gamepad/editor-controller-types';
import type { GamepadDeviceSession } from '../../input/gamepad/gamepad-device-session';
import type { VirtualKeyboardController } from '../../input/virtual-keyboard/virtual-keyboard-types';
import type { EditorDocumentSession } from '../document/session';
import type { EditorLevelSelection } from '../document/types';
import type { EditorGridInteractionView } from '../grid/interaction-view';
import type { EditorBlockTooltip } from '../palette/block-tooltip';
import type { EditorRecentPieces } from '../recents/session';
import type {
  EditorGamepadModalActions,
  EditorGamepadModalDeps,
  EditorGamepadPanelActions,
  EditorGamepadPanelDeps,
  MenuRepeatPorts,
  PagePorts,
} from './ports';

export interface EditorGamepadBundleDeps extends PagePorts {
  /**
   * Both fields are written as well as read, so this has to be the live record itself and not a
   * copy of it.
   */
  inputState: Pick<ControllerInputState, 'menuDirKey' | 'menuRepeatAt'>;
  gamepadDevices: Pick<GamepadDeviceSession, 'previousButtons'>;
  virtualKeyboard: Pick<VirtualKeyboardController, 'resetSuppressFocusOpen'>;
  /** Records that change with every visit to the editor, read when needed. */
  state: {
    readonly _editorDocument: Pick<EditorDocumentSession, 'currentWorld' | 'currentWorldId'>;
    readonly _editorInteractionState: { readonly visibleCols: number };
    readonly _editorLevelInteractionViews: {
      readonly gridInteractionView: EditorGridInteractionView | null;
      readonly blockTooltip: Pick<EditorBlockTooltip, 'target'> | null;
    };
    readonly _editorMode: { readonly playtest: boolean };
    readonly _editorPanelNavigation: { readonly currentLevel: EditorLevelSelection | null };
    readonly _editorRecentSession: Pick<EditorRecentPieces, 'controller'>;
    readonly _runMode: { readonly running: boolean };
  };
  /**
   * One object has to provide the actions of both navigations; each is then typed to see just its
   * own part.
   */
  actions: EditorGamepadModalActions & EditorGamepadPanelActions;
}

/** What the editor's two navigations are built from. */
export interface EditorGamepadBundle {
  modal: EditorGamepadModalDeps;
  panel: EditorGamepadPanelDeps;
}

/**
 * Called once for each navigation, yet both results read and write the same `inputState`. A
 * direction that the level screen booked until 1260 is therefore still waiting when a dialog asks
 * at 1200, and doesn't count as a fresh press. Getters are needed here: a plain copy of the two
 * fields would stay at the values they had when the ports were built.
 */
const sharedPorts = ({ document, window, inputState }: EditorGamepadBundleDeps) => {
  const repeat: MenuRepeatPorts = {
    getMenuDirKey: () => inputState.menuDirKey,
    setMenuDirKey(key) {
      inputState.menuDirKey = key;
    },
    getMenuRepeatAt: () => inputState.menuRepeatAt,
    setMenuRepeatAt(at) {
      inputState.menuRepeatAt = at;
    },
  };
  return { document, window, ...repeat };
};

/**
 * The spread copies the actions as they are at this moment, so replacing one on `deps.actions`
 * later has no effect here. The shared ports come after them and would win over an action of the
 * same name.
 */
const createEditorGamepadModalRuntimePorts = (deps: EditorGamepadBundleDeps): EditorGamepadModalDeps => ({
  ...deps.actions,
  ...sharedPorts(deps),
  // Wrapped so that the method is still called on the keyboard's controller and keeps its `this`.
  resetVirtualKeyboardSuppressFocusOpen: () => deps.virtualKeyboard.resetSuppressFocusOpen(),
});

/**
 * `state` is taken once, but its records are looked up anew in every call. A record may thus be
 * replaced on a new visit to the editor and the ports will follow, as long as it is replaced on
 * this same `state` object.
 */
function createEditorGamepadPanelRuntimePorts(deps: EditorGamepadBundleDeps): EditorGamepadPanelDeps {
  const { state } = deps;
  return {
    ...deps.actions,
    ...sharedPorts(deps),
    previousButtons: () => deps.gamepadDevices.previousButtons(),
    isPlaytest: () => state._editorMode.playtest,
    isRunning: () => state._runMode.running,
    currentWorld: () => state._editorDocument.currentWorld,
    currentWorldId: () => state._editorDocument.currentWorldId,
    currentLevel: () => state._editorPanelNavigation.currentLevel,
    visibleCols: () => state._editorInteractionState.visibleCols,
    gridView: () => state._editorLevelInteractionViews.gridInteractionView,
    // With no tooltip, `?.` gives undefined, which is turned into the null that the port's type
    // promises.
    blockTooltipTarget: () => state._editorLevelInteractionViews.blockTooltip?.target() ?? null,
    recentController: () => state._editorRecentSession.controller,
  };
}

export const createEditorGamepadRuntimeBundle = (deps: EditorGamepadBundleDeps): EditorGamepadBundle => ({
  modal: createEditorGamepadModalRuntimePorts(deps),
  panel: createEditorGamepadPanelRuntimePorts(deps),
});

/** Reaches whichever dialog navigation is mounted, and does nothing while none is. */
export function createEditorGamepadModalPort(
  getControllers: () => { readonly gamepadModal: EditorGamepadModal | null },
): EditorGamepadModal {
  // Asks for the controllers on each call, so the port can be handed out before a navigation is
  // mounted and goes on working after it is exchanged or removed.
  const modal = () => getControllers().gamepadModal;
  return {
    // The fallback steps in only when there is no navigation to answer; false here tells the
    // caller that no dialog took the frame. The other methods fall back in the same way, to false,
    // an empty list or null, so callers needn't check whether one is mounted.
    handle: (pad, now) => modal()?.handle(pad, now) ?? false,
    setFocus: (element, options) => modal()?.setFocus(element, options) ?? false,
    candidates: (root) => modal()?.candidates(root) ?? [],
    move: (root, dx, dy) => modal()?.move(root, dx, dy) ?? false,
    activate: (element) => modal()?.activate(element) ?? false,
    isUsable: (element) => modal()?.isUsable(element) ?? false,
    focusedElement: () => modal()?.focusedElement() ?? null,
    setRoot: (root) => modal()?.setRoot(root),
    setFocusedElement: (element) => modal()?.setFocusedElement(element),
    clearRoot: (root) => modal()?.clearRoot(root),
    clearFocusedWithin: (root) => modal()?.clearFocusedWithin(root) ?? false,
    reset: () => modal()?.reset(),
  };
}
