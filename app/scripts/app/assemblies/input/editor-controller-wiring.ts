/*
 * Connects the controller to the level editor: its file browser, its tooltip, its dialogs and its
 * panels. These refer to each other in a circle. The file browser is made first, yet it moves the
 * focus through the dialog port and the panel navigation, which come last. Closures make that
 * possible, provided that nothing calls them while the wiring is still going on.
 */
import {
  createEditorGamepadModalPort,
  createEditorGamepadRuntimeBundle,
  type EditorGamepadBundle,
} from '../../../editor/controls/runtime-ports';
import {
  createEditorLevelExtraControllers,
  type EditorLevelExtraControllers,
} from '../../../editor/visit/extra-controllers';
import { createWebControllerTooltip } from '../../../editor/world-dialog/choices/web-controller-tooltip';
import {
  createControllerFileRuntime,
  type OpenControllerFriendlyFile,
} from '../../../input/gamepad/controller-file-runtime';
import type {
  EditorGamepadModal,
  WebControllerTooltip,
} from '../../../input/gamepad/editor-controller-types';
import type { GamepadDeviceSession } from '../../../input/gamepad/gamepad-device-session';
import type { VirtualKeyboardController } from '../../../input/virtual-keyboard/virtual-keyboard-types';
import { createControllerFileBrowser } from '../../../menu/file-browser/controller-file-browser';
import type { ControllerFileBrowser } from '../../../menu/file-browser/file-browser-types';
import { fileBrowserEntryOf } from '../../../menu/file-browser/file-browser-view';
import { createDeferredDomainCalls } from '../../../runtime/deferred-domain-calls';
import type { PadDirection } from '../../../runtime/gamepad-layout';
import type { GamepadRuntimePorts } from '../engine/player-session-assembly-parts';

/** What the editor does by itself when its controller routes ask for it. */
const editorCallsNames = [
  '_clearEditorGamepadTooltip',
  '_cwCloseColorPalette',
  '_cwColorPaletteIsOpen',
  '_cwMoveColorPaletteFocus',
  '_editorBlockTooltipData',
  '_editorIsReadOnly',
  '_editorMarkDirty',
  '_editorMinColsForCurrentCells',
  '_editorNavigableRow',
  '_editorOpenRecentPopup',
  '_editorRecentGamepadTargetCell',
  '_editorRemoveBlock',
  '_editorRemoveEmbeddedObject',
  '_editorRenumberLevels',
  '_editorSelectLevel',
  '_editorSetColsFromUI',
  '_editorSetLastDragged',
  '_editorSwitchTab',
  '_editorTutorialIsOpen',
  '_hasBlockingOverlayOpen',
  '_hideEditorBlockTooltip',
  '_renderEditorLevels',
  '_scheduleEditorGamepadTooltip',
  '_showEditorBlockTooltip',
  'playCampaignPracticeAdvanceSound',
  'playMenuConfirmSound',
] as const satisfies readonly (keyof GamepadRuntimePorts)[];

export interface EditorControllerWiringDeps {
  /**
   * Belongs to the caller, which uses the same session for play and menus, so the editor judges
   * the buttons from the same record.
   */
  devices: GamepadDeviceSession;
  virtualKeyboard: VirtualKeyboardController;
  primaryAxis(pad: Gamepad): PadDirection;
  dispatchKey(key: string): void;
}

/** The controller in the editor: its dialogs, its panels, and the files that it asks for. */
export interface EditorControllerWiring {
  modal: EditorGamepadModal;
  extraControllers: EditorLevelExtraControllers;
  bundle: EditorGamepadBundle;
  openFile: OpenControllerFriendlyFile;
  fileBrowserBack(): boolean;
  closeFileBrowser: ControllerFileBrowser['close'];
  webTooltip: WebControllerTooltip;
  isUsable(element: Element | null): boolean;
  /** The mouse has taken over from the controller. */
  usePointer(): void;
}

export function wireEditorController(
  api: GamepadRuntimePorts,
  { devices, virtualKeyboard, primaryAxis, dispatchKey }: EditorControllerWiringDeps,
): EditorControllerWiring {
  const { window, document } = api;
  const inputSource = () => api._inputModeSession.source();
  // The navigation can be absent, and it can be cleared again later, so it is looked up at each
  // use. Without it questions are answered with false and actions do nothing.
  const panel = () => extraControllers.gamepadPanelNavigation;
  const isUsable = (element: Element | null): boolean => panel()?.isUsable(element) ?? false;

  const fileBrowser = createControllerFileBrowser({
    window,
    document,
    t: api.t,
    applyI18n: api.applyI18n,
    getControlInputSource: inputSource,
    // A call that names only the root passes null on as the focused element, so the element of the
    // previous dialog doesn't stay in place. The port is declared further down, so this may run
    // only after the wiring is complete.
    setGamepadModal(root, focused = null) {
      modal.setRoot(root);
      modal.setFocusedElement(focused);
    },
    setGamepadModalFocus: (element, options) => modal.setFocus(element, options),
    isEditorGamepadOpen: () => panel()?.isOpen() ?? false,
    // The result is dropped, as the file browser expects none.
    setEditorGamepadFocus: (element) => void panel()?.setFocus(element),
  });
  // Asked anew each time. The tooltip and the opening of files share this one answer, so they
  // can't disagree about which way is available.
  const hasNativeFileBrowser = (): boolean => Boolean(fileBrowser.api());
  const webTooltip = createWebControllerTooltip({
    window,
    document,
    translate: api.t,
    rectToBodyRect: api.rectToBodyRect,
    hasNativeFileBrowser,
  });
  const { openFile } = createControllerFileRuntime({
    hasNativeBrowser: hasNativeFileBrowser,
    openNativeBrowser: fileBrowser.open,
    inputSource,
    showWebControllerTooltip: webTooltip.show,
  });

  // The listed editor calls get the ports through a function and are spread in first. The entries
  // after them come from the pieces built here and would win if a name occurred in both. The
  // dialogs and the panels each get their part of this one bundle.
  const bundle = createEditorGamepadRuntimeBundle({
    document,
    window,
    inputState: api._controllerInputState,
    gamepadDevices: devices,
    virtualKeyboard,
    state: api,
    actions: {
      ...createDeferredDomainCalls(() => api, editorCallsNames),
      // The browser previews an entry and not an element, so the element is translated first.
      _controllerFileBrowserPreview: (element) => fileBrowser.preview(fileBrowserEntryOf(element)),
      _controllerFileBrowserBack: fileBrowser.back,
      _isVirtualKeyboardTextTarget: virtualKeyboard.isTextTarget,
      _openVirtualKeyboard: virtualKeyboard.open,
      _gamepadButtonEdge: devices.buttonEdge,
      _gamepadButtonPressed: devices.buttonPressed,
      _gamepadPrimaryAxis: primaryAxis,
      _dispatchGamepadKey: dispatchKey,
      _editorGamepadIsUsable: isUsable,
      // Without a panel the control counts as not adjusted.
      _editorGamepadAdjustControl: (element, direction) =>
        panel()?.adjustControl(element, direction) ?? false,
      // Has to stay an arrow. The dialog port is declared below, and reading its handle method
      // directly here would throw.
      handleGamepadEditorModalInput: (pad, now) => modal.handle(pad, now),
    },
  });
  // Takes a function, so the controllers of the worlds dialog can be built or exchanged after
  // this.
  const modal = createEditorGamepadModalPort(() => api._editorWorldsControllers);
  const extraControllers = createEditorLevelExtraControllers();

  return {
    modal,
    extraControllers,
    bundle,
    openFile,
    fileBrowserBack: fileBrowser.back,
    closeFileBrowser: fileBrowser.close,
    webTooltip,
    isUsable,
    // The pointer can be used while no panel navigation is set, and then there is nothing to tell.
    usePointer: () => panel()?.usePointer(),
  };
}
