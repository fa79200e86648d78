/*
 * Builds a level screen for tests in which the grid, the selection, the level tree and the gamepad
 * and key navigation are real, while much of the rest is stubs, some of which write down what was
 * asked. Controller input runs through frame, which advances its own clock and hands the pad to
 * the panel navigation; that one passes it on to the dialog navigation. Keys arrive as keydown
 * events at a listener on the document. The chosen level and the read-only state live in the
 * shared screen object. A test has to call close when it is done.
 */
import { createControllerInputState } from '../../input/gamepad/controller-input-state';
import { fakeGamepad, type PadButton } from '../../input/gamepad/gamepad.fixture';
import { createGamepadDeviceSession } from '../../input/gamepad/gamepad-device-session';
import { gamepadPrimaryAxis, pressedButtons } from '../../runtime/gamepad-layout';
import type { EditorBoard, EditorId } from '../document/types';
import { clamp } from '../edges';
import { openGrid } from '../grid/grid.fixture';
import { createEditorTreeView } from '../levels/tree-view';
import { createEditorGridSelection } from '../selection/grid-selection';
import { findAll, findOne } from './elements';
import { createEditorGamepadModalNavigation } from './gamepad-modal-navigation';
import {
  createEditorGamepadPanelNavigation,
  type EditorGamepadPanelNavigation,
} from './gamepad-panel-navigation';
import { createEditorLetGo } from './let-go';
import { createEditorPanelKeyboardHandler } from './panel-keyboard';
import { createEditorGamepadRuntimeBundle } from './runtime-ports';

const nothing = (): void => {};
const no = (): boolean => false;

/**
 * Shows the panel whose id ends in the tab's name and hides those of the other tabs.
 */
function switchTab(name: string): void {
  for (const tab of findAll(document, '.editor-tab')) {
    tab.classList.toggle('active', tab.dataset.tab === name);
    document
      .getElementById(`editor-tab-${tab.dataset.tab}`)
      ?.classList.toggle('hidden', tab.dataset.tab !== name);
  }
}

/** The level screen with its real board, selection and level list, worked by a controller and by keys. */
export function openControls(board: EditorBoard = {}) {
  const grid = openGrid(board, createEditorGridSelection);
  const { screen, session, view } = grid;
  document.getElementById('start-screen')?.classList.add('level-open');
  document.getElementById('cfg-fields')?.removeAttribute('style');

  /** What was asked of the rest of the editor, in order. */
  const asked: string[] = [];
  // Makes a stub that writes its name and arguments as one line, such as "recent 13 2". Since push
  // returns the new length, the stub answers true, and callers that ask whether something opened
  // or was taken go on as if it had.
  const note =
    (what: string) =>
    (...values: unknown[]) =>
      asked.push([what, ...values].join(' ')) > 0;
  const mode = { playtest: false };
  const currentLevel = () => (screen.levelId === null ? null : { worldId: 'w', levelId: screen.levelId });
  const levelActions = {
    _editorIsReadOnly: () => screen.readOnly,
    _editorMarkDirty: grid.history.markDirty,
    // A choice has to redraw the tree, or the row marked as active would still be the old one.
    _editorSelectLevel(_worldId: EditorId | null, levelId: EditorId) {
      screen.levelId = levelId;
      tree.render();
    },
  };
  // The tree is drawn before the navigation exists, so it starts with a stub. It gets an arrow
  // function that looks this variable up at each call, and so finds the real one later.
  let renewHighlight = nothing;
  const tree = createEditorTreeView({
    ...levelActions,
    document,
    t: String,
    getCurrentWorld: () => session.currentWorld,
    getCurrentWorldId: () => 'w',
    getCurrentLevel: currentLevel,
    getLanguage: () => 'en',
    isCampaignMode: no,
    _officialLevelDisplayName: String,
    _levelDisplayName: ({ id }) => `Level ${id}`,
    _levelCustomName: () => '',
    _levelFallbackName: String,
    _editorGetLevelHint: () => '',
    _editorLevelHasSecret: no,
    _editorOpenLevelHintDialog: note('hint'),
    _startTreePointerDrag: nothing,
    _editorRefreshSecretLevelIndicators: nothing,
    _editorRefreshSavingLevelIndicators: nothing,
    _updateEditorLevelSuccessBadges: nothing,
    _editorApplyReadOnlyState: nothing,
    renewHighlight: () => renewHighlight(),
    _renderEditorGrid: nothing,
    _isBackActionKey: no,
  });
  tree.render();

  let named: HTMLElement | null = null;
  const controller = fakeGamepad();
  // With an empty navigator no real device is read; frame hands its pad over directly. The dead
  // zone equals the threshold of the right stick on the board.
  const devices = createGamepadDeviceSession({ navigator: {}, deadZone: 0.42 });
  const bundle = createEditorGamepadRuntimeBundle({
    document,
    window,
    inputState: createControllerInputState(),
    gamepadDevices: devices,
    virtualKeyboard: { resetSuppressFocusOpen: nothing },
    state: {
      _editorDocument: session,
      _editorInteractionState: grid.state,
      _editorLevelInteractionViews: { gridInteractionView: view, blockTooltip: null },
      _editorMode: mode,
      _editorPanelNavigation: {
        // A getter, so that the level is looked up at each reading and not frozen when the bundle
        // is made.
        get currentLevel() {
          return currentLevel();
        },
      },
      _editorRecentSession: { controller: null },
      _runMode: { running: false },
    },
    actions: {
      ...levelActions,
      _gamepadButtonEdge: devices.buttonEdge,
      _gamepadButtonPressed: devices.buttonPressed,
      _gamepadPrimaryAxis: (pad) => gamepadPrimaryAxis(pad, devices.axisDir, devices.buttonPressed),
      _dispatchGamepadKey: note('key'),
      // Fields in test markup need the attribute type="text" to count as targets of the on-screen
      // keyboard.
      _isVirtualKeyboardTextTarget: (element) => element?.matches('[type="text"]') ?? false,
      _openVirtualKeyboard: ({ id }) => note('keyboard')(id),
      // The navigation needs this bundle and the bundle needs the navigation. The arrows break the
      // circle: they touch the constant when called, which must not happen before it is assigned
      // below.
      _editorGamepadIsUsable: (element) => navigation.isUsable(element),
      _editorGamepadAdjustControl: (element, direction) => navigation.adjustControl(element, direction),
      // Frames reach an open dialog by this way alone, as frame itself calls just the panel
      // navigation.
      handleGamepadEditorModalInput: (pad, now) => modal.handle(pad, now),
      _editorSwitchTab: switchTab,
      _renderEditorLevels: tree.render,
      // Blocks go in rows 4 to 13, and in a secret in rows 0 to 13. Above row 4, row 3 gives 4
      // again, by which the cursor knows that it is on the top row.
      _editorNavigableRow: (row) => clamp(row, screen.secret ? 0 : 4, 13),
      _editorOpenRecentPopup: ({ dataset }) => note('recent')(dataset.r, dataset.c),
      _editorRecentGamepadTargetCell: () => null,
      _editorRemoveEmbeddedObject: grid.operations.removeEmbeddedObject,
      _editorRemoveBlock: grid.operations.removeBlock,
      // With a fixed minimum of 7, tests can shrink the board from 8 columns once, whatever blocks
      // it holds.
      _editorMinColsForCurrentCells: () => 7,
      _editorSetColsFromUI: grid.columns.setFromUI,
      _editorSetLastDragged: note('choose'),
      _editorBlockTooltipData: () => null,
      _editorRenumberLevels: nothing,
      _showEditorBlockTooltip: nothing,
      _hideEditorBlockTooltip: nothing,
      // Keeps the element at once instead of waiting for a tooltip, so that tests can ask for it
      // right after the input.
      _scheduleEditorGamepadTooltip: (element) => {
        named = element;
      },
      _clearEditorGamepadTooltip: () => {
        named = null;
      },
      _controllerFileBrowserPreview: nothing,
      _controllerFileBrowserBack: no,
      _cwColorPaletteIsOpen: no,
      _cwCloseColorPalette: nothing,
      _cwMoveColorPaletteFocus: nothing,
      _hasBlockingOverlayOpen: no,
      _editorTutorialIsOpen: no,
      playCampaignPracticeAdvanceSound: nothing,
      playMenuConfirmSound: nothing,
    },
  });
  const navigation: EditorGamepadPanelNavigation = createEditorGamepadPanelNavigation(bundle.panel);
  // From here on a redraw of the tree or the grid also renews the highlight.
  ({ renewHighlight } = navigation);
  grid.held.renewHighlight = renewHighlight;
  const modal = createEditorGamepadModalNavigation(bundle.modal);

  /** By the pointer. */
  const held: string[] = [];
  // For letGo, a drag by pointer is just the list held: cancelling empties it and answers whether
  // there was something in it, which decides if Escape is used up by it.
  const onKey = createEditorPanelKeyboardHandler({
    document,
    isCampaignMode: () => screen.campaign,
    isGameplayBlocked: no,
    isBackActionKey: ({ key }) => key === 'Escape',
    toggleSecretMode: note('secret'),
    save: note('save'),
    currentSelection: currentLevel,
    playLevel: note('play'),
    navigateLevel: note('level'),
    openCampaignWorld: note('world'),
    cycleTab: note('tab'),
    navigateEditor: navigation.handleKeyboard,
    moveBoardSelection: view.moveSelection,
    letGo: createEditorLetGo({
      _editorConfigSession: { specialTilePointerDrag: null },
      _editorExtraControllers: { gamepadPanelNavigation: null, columnHandles: grid.handles },
      _editorLevelInteractionViews: {
        gridInteractionView: view,
        pointerDrag: { cancel: () => held.splice(0).length > 0 },
      },
      _editorPanelDrag: { release: no, releaseTree: no },
    }),
    clearBoardSelection: view.clearSelection,
    deleteBoardSelection: () => view.deleteSelection(),
  });
  // Listens in the capture phase, so the shortcuts get a key before the focused element does.
  document.addEventListener('keydown', onKey, true);

  let now = 0;
  /** One frame, so long after the last one, with exactly these buttons down. */
  function frame(afterMs: number, ...buttons: PadButton[]): void {
    // The time passes before the buttons change: frame(480) after a press lets the button go 480
    // ms after it went down.
    now += afterMs;
    controller.press(...buttons);
    // The mark stays after the buttons are up; a test that goes back to mouse or keys takes it off
    // itself.
    if (buttons.length > 0) document.body.classList.add('gamepad-active');
    navigation.handle(controller.pad, now);
    // Has to come after the handling, which compares this frame's buttons with the last one's;
    // stored earlier, no press or release would show.
    devices.setPreviousButtons(pressedButtons(controller.pad));
  }

  return {
    ...grid,
    navigation,
    modal,
    asked,
    held,
    mode,
    frame,
    lean: controller.lean,
    focused: () => findOne(document, '.editor-gamepad-focus'),
    /** What has a tooltip, if it has a name to show. */
    named: () => named,
    // Each button gets a frame down and a frame up, so the same button twice in a row counts as
    // two presses. At 16 ms it is far too short for a hold.
    tap(...buttons: PadButton[]) {
      for (const button of buttons) {
        frame(16, button);
        frame(16);
      }
    },
    unplug: () => devices.release(),
    /** Answers whether the key was taken. */
    type: (key: string, init: KeyboardEventInit = {}) =>
      !(document.activeElement ?? document.body).dispatchEvent(
        new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...init }),
      ),
    drawLevels: tree.render,
    // Needs the same function and the same capture flag as the registration, or the listener stays
    // and answers the next test's keys too.
    close: () => document.removeEventListener('keydown', onKey, true),
  };
}
