/*
 * Builds a working editor board in the test page out of the real controllers, with stubs for the
 * surroundings such as dialogs, tooltips, sound and network. The composition turns one set of
 * ports into the dependencies of the pieces, and the pieces made from them are stored in one
 * shared `held` object, through which they find each other. After that a small world is loaded,
 * its state is declared clean, and the views are mounted and drawn. The caller gets the live
 * objects back and has to call `close` when the test is over.
 */
import { createBlockPreviewMarkup } from '../../../game/render/block-preview-markup';
import { createBlockTextureCaches } from '../../../game/render/textures/block-texture-caches';
import { localizeContentText } from '../../../i18n/content-text';
import { BLOCK_DEFS } from '../../../rules/block-table';
import { gamepadPrimaryAxis } from '../../../runtime/gamepad-layout';
import { createEditorBoardDocumentController } from '../../document/board-document';
import { missionArray, nothing, smallWorld } from '../../document/document.fixture';
import { createEditorBoardHistory } from '../../document/history';
import { findLevel } from '../../document/records';
import { createEditorDocumentSession } from '../../document/session';
import type { EditorBoard } from '../../document/types';
import { createEditorBreakCellView } from '../../drag/break-view';
import { createEditorBoardDragView } from '../../drag/drag-view';
import { createEditorDropTargetController } from '../../drag/drop-target';
import { createEditorBoardHoverController } from '../../drag/hover-controller';
import { createEditorBoardPlacementController } from '../../drag/placement-controller';
import { createEditorPointerBlockDrag } from '../../drag/pointer-drag';
import { createEditorGridCellView } from '../../grid/cell-view';
import { editorGrid, gridCellAt } from '../../grid/cells';
import { createEditorGridInteractionView } from '../../grid/interaction-view';
import { createEditorGridPresenter } from '../../grid/presenter';
import { createEditorGridRuntimeBundle } from '../../grid/runtime-bundle';
import { createEditorPaletteView } from '../../palette/palette-view';
import { createEditorPaletteRuntimePorts } from '../../palette/runtime-bundle';
import { mountEditorPanelView } from '../../panel/panel-view';
import { createEditorSessionGeneration } from '../../panel/session-generation';
import { createWorldSaves } from '../../persistence/world-saves';
import * as cellModule from '../../recents/cell-replacement';
import * as historyModule from '../../recents/history';
import * as holdModule from '../../recents/pointer-hold';
import * as controllerModule from '../../recents/popup-controller';
import * as viewModule from '../../recents/popup-view';
import { createEditorRecentBlockSession } from '../../recents/session';
import { createEditorBoardCommands } from '../commands';
import { createEditorBoardOperations } from '../operations';
import { createEditorBoardPlacementRules } from '../placement-rules';
import * as readOnlyView from '../read-only-view';
import { createEditorSecretModeController } from '../secret-mode';
import { createEditorBoardRuntimeComposition } from './composition';
import type { EditorBoardRuntimeApi as Api } from './ports';

/**
 * Removes `readonly` from the fields of a holder, since the runtime's ports forbid the assignments
 * that this fixture and its tests make.
 */
type Open<Holder> = { -readonly [Name in keyof Holder]: Holder[Name] };

const no = () => false;
/**
 * A missing pad or a button number that the pad lacks counts as not pressed, so callers need no
 * check of their own.
 */
const pressed = (pad: Gamepad | null, button: number) => pad?.buttons[button]?.pressed ?? false;

/** The composed board with all its real pieces, mounted as by a visit of the level screen, showing these cells. */
export function openBoard(cells: EditorBoard = {}, t: (key: string) => string = String) {
  // `close` leaves the screen element in the page, so the one from an earlier test is removed
  // here. Otherwise two elements would share an id and lookups could find the old board.
  document.getElementById('start-screen')?.remove();
  document.body.insertAdjacentHTML('beforeend', '<div id="start-screen" class="level-open"></div>');
  mountEditorPanelView(document);

  // The switches a test can turn while the board is open. They are read through functions at each
  // use, so `screen.campaign = true` takes effect at the next question without a rebuild.
  const screen = { campaign: false, now: 1000, specials: new Set<string>() };
  const session = createEditorDocumentSession();
  const recents = createEditorRecentBlockSession();
  const generation = createEditorSessionGeneration();
  // The ids have to agree with the world loaded at the end, which is opened as `w` and gets the
  // given cells under level `a`. With another id here the board would not show those cells.
  const navigation: Api['_editorPanelNavigation'] = { currentLevel: { worldId: 'w', levelId: 'a' } };
  const state: Open<Api['_editorInteractionState']> = {
    readOnly: false,
    adminWriteMode: false,
    moderationEditing: false,
    visibleCols: 8,
    lastDraggedBlock: null,
    lastDraggedDetails: null,
    brickColorByType: {},
    recentSuppressClickUntil: 0,
    dragFromGrid: false,
    dragSourceCell: null,
    draggingHiddenReward: false,
    dropWasHandled: false,
  };
  // One object plays the part of four holders. The fields begin as null and are filled together
  // once the pieces exist; code that asks for a piece before then finds null.
  const held: Open<
    Api['_editorBoardFoundation'] &
      Api['_editorLevelBoardControllers'] &
      Api['_editorLevelInteractionViews'] &
      Api['_editorLevelExtraControllers']
  > = {
    placementRules: null,
    breakView: null,
    dropTarget: null,
    boardDocument: null,
    placement: null,
    boardHistory: null,
    gridCellView: null,
    pointerDrag: null,
    gridInteractionView: null,
    boardOperations: null,
    secretSession: null,
    boardCommands: null,
    boardHoverController: null,
    boardDragView: null,
    missionAvailability: {
      // A special is active exactly while its id is in `screen.specials`. The probability is the
      // same for all of them and does not depend on that.
      specialMissionState: (id) => ({ active: screen.specials.has(id), probability: 5 }),
    },
  };
  // Looked up anew at each call, so it follows both the selection and the world that the session
  // holds now, for example after a load or an undo.
  const level = () => findLevel(session.currentWorld, navigation.currentLevel?.levelId);
  // Ports that several pieces need alike. They are spread into the composition, the grid bundle
  // and the palette, which thus share one translation, one clock and one page.
  const page = {
    ...createBlockPreviewMarkup({
      ...createBlockTextureCaches(BLOCK_DEFS.length),
      translate: t,
      escapeHtml: String,
      getSkullShieldCount: () => 0,
      getBombRadiusBonus: () => 0,
      blackHoleArtUrls: () => ({ halo: '', core: '', orbit: '' }),
    }),
    t,
    document,
    window,
    AbortSource: AbortController,
    // The clock stands at 1000 until a test changes `screen.now`; `performance.now()` reads it
    // too, because `page` is also passed as `performance`. Timeouts run on the window's real
    // timer, so moving this clock does not fire them.
    now: () => screen.now,
    startTimeout: (callback: () => void, ms?: number) => window.setTimeout(callback, ms),
    playLandSound: nothing,
    // Points and rectangles pass through unchanged: client coordinates serve as body coordinates
    // in the test page.
    clientToBodyPoint: (x: number, y: number) => ({ x, y }),
    rectToBodyRect: <Rect>(rect: Rect) => rect,
    _cfgGetCurrentLevel: level,
  };

  // The same `held` is passed under four names, so a piece stored once is visible to whoever asks
  // any of these holders.
  const board = createEditorBoardRuntimeComposition({
    ...page,
    _editorBoardFoundation: held,
    _editorLevelBoardControllers: held,
    _editorLevelInteractionViews: held,
    _editorLevelExtraControllers: held,
    _editorLevelFlows: { save: null },
    _editorWorldsControllers: { publishDialog: null },
    _editorRecentSession: recents,
    _editorDocument: session,
    _editorInteractionState: state,
    _editorPanelNavigation: navigation,
    _editorSessionGeneration: generation,
    _editorMissionModes: { editScope: 'single', reset: nothing },
    _editorSaveProgress: { begin: nothing, finish: nothing, isSaving: no, refreshLevelIndicators: nothing },
    _editorPanelViewSession: { current: () => null },
    _editorPanelDragRuntime: { startTree: nothing, releaseTree: no, release: no },
    _editorMissionArray: missionArray,
    localizedEditorWorldName: ({ name }) => localizeContentText(name, 'en'),
    // Whatever is requested, the answer is a newly made small world. Loading a world in a test
    // therefore succeeds, but brings back neither the cells passed to `openBoard` nor earlier
    // edits.
    _editorFetch: async () => Response.json(smallWorld()),
    // `presenter` is declared further down. The arrow function delays the access until a render is
    // asked for; a call before that declaration has run would throw.
    _renderEditorGrid: (): void => presenter.render(),
    _isBackActionKey: ({ key }) => key === 'Escape',
    _gamepadButtonEdge: pressed,
    _gamepadButtonPressed: pressed,
    _gamepadPrimaryAxis: (pad) => gamepadPrimaryAxis(pad, () => 0, pressed),
    WORLDS_API: '/worlds',
    runMode: { running: false, paused: false },
    levelCompletion: { waitingForSpace: false },
    performance: page,
    isCampaignMode: () => screen.campaign,
    language: () => 'en',
    cssAssetUrl: () => 'clue.png',
    getCampaignData: () => null,
    actionTooltipTarget: () => null,
    clientToRenderedBodyPoint: page.clientToBodyPoint,
    rectToRenderedBodyRect: page.rectToBodyRect,
    getComputedStyle: (element) => getComputedStyle(element),
    requestFrame: (callback) => requestAnimationFrame(callback),
    cancelFrame: (frame) => cancelAnimationFrame(frame),
    cancelTimeout: (handle) => window.clearTimeout(handle),
    isPlayMode: no,
    isTypingTarget: no,
    hasBlockingOverlayOpen: no,
    showConsistencyIssues: no,
    _editorTutorialIsOpen: no,
    _readConfigPanel: nothing,
    _renderConfigPanel: nothing,
    _editorSwitchTab: nothing,
    _renderEditorLevels: nothing,
    _hideEditorBlockTooltip: nothing,
    updateAddMissionButton: nothing,
    updateSliderWarnings: nothing,
    refreshSpecialPercentControls: nothing,
    syncClipboardButtons: nothing,
    showActionTooltip: nothing,
    clearBoardFocus: nothing,
    renewHighlight: nothing,
    refreshWorldDialogMode: nothing,
    alertUser: nothing,
    _untilEditorMaySpeak: async () => {},
    _worldSaves: createWorldSaves(),
    reportError: nothing,
    setCampaignData: nothing,
    writeCampaignDataCache: nothing,
    playMatchSound: nothing,
  });

  // These three come before the grid bundle, which reads `boards.variant` and
  // `boards.cellsForVariant` at once while it is being built. The uses of `pointerDrag` there are
  // wrapped in functions, but the palette below takes the object itself.
  const boards = createEditorBoardDocumentController(board._editorBoardDocumentDeps);
  const history = createEditorBoardHistory(board._editorBoardHistoryDeps);
  const pointerDrag = createEditorPointerBlockDrag(board._editorPointerDragDeps);
  const bundle = createEditorGridRuntimeBundle({
    ...page,
    alertDialog: nothing,
    state: {
      interactionState: state,
      sessionGeneration: generation,
      recentPopupIsOpen: () => Boolean(recents.controller?.popup()),
      setRecentAnchor: (cell) => recents.controller?.setAnchor(cell),
      // The payload is taken from the cell at the moment of the press, so the drag carries what
      // the cell holds then.
      beginPointerDrag: (press, cell) => pointerDrag.begin(press, pointerDrag.payloadFromCell(cell)),
      draggedType: () => held.boardDragView?.blockIdx() ?? null,
      pointerDragSuppressClickUntil: () => pointerDrag.suppressClickUntil,
      currentWorld: () => session.currentWorld,
      campaignMode: () => screen.campaign,
      currentLevelSelection: () => navigation.currentLevel,
      gridView: () => held.gridInteractionView,
      boardCommands: () => held.boardCommands,
    },
    actions: {
      ...page,
      ...board,
      _editorLevelVariant: boards.variant,
      _editorVariantCells: boards.cellsForVariant,
      // This action and those below go through `held` because the cell view and the board
      // operations are themselves made from this bundle. Looking them up at call time breaks the
      // circle; before they are stored, a call does nothing.
      _setCellBlock: (cell, value) => held.gridCellView?.render(cell, value),
      _editorPlaceBlock: (...edit) => held.boardOperations?.placeBlock(...edit),
      _editorRemoveBlock: (...edit) => held.boardOperations?.removeBlock(...edit),
      _editorRefreshCellFromState: (...cell) => held.boardOperations?.refreshCellFromState(...cell),
      _editorRenderSecretRewardPreview: (...cell) =>
        held.boardOperations?.renderSecretRewardPreview(...cell) ?? false,
      _editorSyncPotionTile: () => held.boardOperations?.syncPotionTile(),
      _officialLevelDisplayName: () => 'Official',
      _levelDisplayName: () => 'Level',
      updateHeaderMapWorldTitle: nothing,
      renewHighlight: nothing,
    },
  });
  const presenter = createEditorGridPresenter(bundle.presenter);
  const grid = createEditorGridInteractionView(bundle.interaction);
  const palette = createEditorPaletteView(
    createEditorPaletteRuntimePorts({
      ...page,
      state,
      pointerDrag,
      translate: t,
      isReadOnly: board._editorIsReadOnly,
      setLastDragged: board._editorSetLastDragged,
      syncSecretPalette: board._editorSyncSecretPalette,
      bindBlockTooltip: nothing,
      hideBlockTooltip: nothing,
      hideSpeedTooltip: nothing,
      hideVarietyTooltip: nothing,
      hideTimeTooltip: nothing,
      positionBlockTooltip: nothing,
      positionSpeedTooltip: nothing,
      positionVarietyTooltip: nothing,
      positionTimeTooltip: nothing,
      ensureRandomPreviews: nothing,
    }),
  );
  // The whole literal is evaluated before `Object.assign` stores the first field. A factory called
  // in here still finds null in `held` for its neighbours, so a piece must look them up when it is
  // used and not when it is created.
  Object.assign(held, {
    pointerDrag,
    boardDocument: boards,
    boardHistory: history,
    gridInteractionView: grid,
    placementRules: createEditorBoardPlacementRules(),
    breakView: createEditorBreakCellView(board._editorBreakViewDeps),
    dropTarget: createEditorDropTargetController(board._editorDropTargetDeps),
    placement: createEditorBoardPlacementController(board._editorPlacementDeps),
    gridCellView: createEditorGridCellView(bundle.cellView),
    boardOperations: createEditorBoardOperations(bundle.boardOperations),
    secretSession: createEditorSecretModeController(board._editorSecretSessionDeps),
    boardCommands: createEditorBoardCommands(board._editorBoardCommandsDeps),
    boardHoverController: createEditorBoardHoverController(board._editorBoardHoverDeps),
    boardDragView: createEditorBoardDragView(board._editorBoardDragViewDeps),
  });
  board._editorReadOnlyView.mount(readOnlyView);
  // The first argument holds the modules and the second their dependencies, under the same five
  // names. A name added to one needs its partner in the other.
  recents.mount(
    {
      history: historyModule,
      cell: cellModule,
      view: viewModule,
      controller: controllerModule,
      hold: holdModule,
    },
    {
      history: board._editorRecentHistoryDeps,
      cell: board._editorRecentCellReplacementDeps,
      view: board._editorRecentPopupViewDeps,
      controller: board._editorRecentControllerDeps,
      hold: board._editorRecentPointerHoldDeps,
    },
  );

  // The given cells replace those of the small world altogether, so without an argument level `a`
  // starts empty.
  session.load({ ...smallWorld(), cells: { a: cells } }, 'w');
  // Gravity needs the loaded world, so it follows the load. It comes before `markSaved` and
  // `reset`, which makes whatever it writes part of the starting state: a new board has no unsaved
  // change, and the first undo cannot go back behind it.
  boards.recomputeObstacleGravity();
  session.markSaved();
  history.reset();
  // The palette and the grid are set up before the first render, which thus draws the loaded cells
  // into a board that is ready for use.
  palette.mount();
  grid.init();
  presenter.render();

  // Throws instead of answering null, so a wrong row or column fails where it is written, and
  // tests can use the element without a check.
  function cell(r: number, c: number): HTMLElement {
    const found = gridCellAt(editorGrid(document), r, c);
    if (!found) throw new Error(`No cell at ${r},${c}`);
    return found;
  }

  // Ends what the pieces may still have running, such as a drag or a break effect, before the next
  // test opens its own board. The elements stay in the page until then.
  function close(): void {
    recents.release();
    grid.release();
    pointerDrag.release();
    palette.dispose();
    held.boardDragView?.release();
    held.breakView?.clear();
  }

  // These are the objects in use and not copies, so a test can assign to `state`, `navigation` or
  // `session.currentWorld` and the board works with the new value.
  return { board, screen, state, session, navigation, held, history, recents, grid, level, cell, close };
}
