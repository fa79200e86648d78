import { createBlockPreviewMarkup } from '../../game/render/block-preview-markup';
import { createBlockTextureCaches } from '../../game/render/textures/block-texture-caches';
import { BLOCK_DEFS, blockIdToIndex } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { editorBlackHoleOwner } from '../board/black-hole-layout';
import { createEditorBoardCommandsRuntimePorts } from '../board/command-ports';
import { createEditorBoardCommands, type EditorBoardCommands } from '../board/commands';
import {
  createEditorBoardOperations,
  type EditorBoardOperations,
  type PlaceBlockOptions,
} from '../board/operations';
import { createEditorBoardPlacementRules } from '../board/placement-rules';
import { nothing, openDocument, smallWorld } from '../document/document.fixture';
import { findLevel } from '../document/records';
import type { EditorBoard } from '../document/types';
import { mountEditorPanelView } from '../panel/panel-view';
import type { createEditorGridSelection } from '../selection/grid-selection';
import { syncEditorBlackHoleOccupancy } from './black-hole-preview';
import { createEditorGridCellView, type EditorGridCellView } from './cell-view';
import { cellPlace, editorGrid, gridCellAt, isFilled } from './cells';
import { createEditorColumnHandlesController } from './column-handles';
import { createEditorColumnResizeController } from './column-resize';
import type { GridInteractionState } from './interaction-ports';
import { createEditorGridInteractionView, type EditorGridInteractionView } from './interaction-view';
import { createEditorGridPresenter, type EditorGridPresenter } from './presenter';
import { createEditorGridRuntimeBundle } from './runtime-bundle';
import type { EditorGridSelection, EditorGridSelectionHost } from './selection-contract';

const no = () => false;

/** A selection that is there or not, as the test says, and takes no gesture. */
const idleSelection = (held: { selected: boolean }): EditorGridSelection => ({
  hasSelection: () => held.selected,
  // Object.assign returns the same held object with the flag now off, so the answer is false and
  // the test sees the change too.
  clearSelection: () => Object.assign(held, { selected: false }).selected,
  selectCell: no,
  extendSelection: no,
  deleteSelection: no,
  beginAreaSelection: no,
  beginSelectionDrag: no,
  preserveSelectionOnRender: no,
  finishSelectionExtension: nothing,
  selectByClick: nothing,
  cancelGesture: no,
  paintSelection: nothing,
  moveSelection: () => null,
  gesture: () => null,
  selectionPositions: () => [],
  selectionSuppressClickUntil: () => 0,
  gestureEndedWith: no,
});

/** The level screen's grid over a real document and history, showing this board. */
export function openGrid(board: EditorBoard = {}, createSelection?: typeof createEditorGridSelection) {
  // Takes away the screen of an earlier call, since a second element with this id would leave
  // lookups finding the old one first.
  document.getElementById('start-screen')?.remove();
  document.body.insertAdjacentHTML('beforeend', '<div id="start-screen"></div>');
  mountEditorPanelView(document);
  const opened = openDocument({ ...smallWorld(), cells: { a: board } });
  const { screen, session, boards, history } = opened;
  const rules = createEditorBoardPlacementRules();
  // The selection stub and the bundle read this object at each call, so a test can flip selected
  // or swap renewHighlight after the grid is open.
  const held = { selected: false, renewHighlight: nothing };
  const alerts: string[] = [];
  // Callbacks are collected here and never started; a test runs them itself when it wants the time
  // to have passed.
  const timers: (() => void)[] = [];
  // The mapped type strips readonly from the interaction state, which lets the fixture and the
  // tests write to the object that the grid code reads.
  const state: { -readonly [Name in keyof GridInteractionState]: GridInteractionState[Name] } = {
    visibleCols: 8,
    lastDraggedBlock: null,
    lastDraggedDetails: null,
    recentSuppressClickUntil: 0,
    dragFromGrid: false,
    dragSourceCell: null,
    draggingHiddenReward: false,
    dropWasHandled: false,
  };
  // String as translator hands back the key itself, so expected texts can be written as keys.
  const { blockPreviewMarkupForType } = createBlockPreviewMarkup({
    ...createBlockTextureCaches(BLOCK_DEFS.length),
    translate: String,
    escapeHtml: String,
    getSkullShieldCount: () => 0,
    getBombRadiusBonus: () => 0,
    blackHoleArtUrls: () => ({ halo: '', core: '', orbit: '' }),
  });

  // Looked up anew on each call instead of being kept, so a level replaced in the session's world
  // is the one that is found.
  const level = () => findLevel(session.currentWorld, screen.levelId);
  const selection = () => (screen.levelId === null ? null : { worldId: 'w', levelId: screen.levelId });
  const isReadOnly = () => screen.readOnly;
  const canPlaceAtRow = (row: number) => rules.canPlaceAtRow(row, screen.secret);
  const layout = () => ({ cells: boards.boardCells(), secretMode: screen.secret });
  // Joins a cell's own row and column with the current board and width into the one argument that
  // the placement rules take. The row check is already answered in placeable.
  const at = (cell: HTMLElement, blockType: number) => {
    const { r: row, c: col } = cellPlace(cell);
    return { ...layout(), row, col, blockType, placeable: canPlaceAtRow(row), columns: state.visibleCols };
  };
  // A drop needs a row that takes blocks, a cell with no block of its own, no black hole reaching
  // over it and no clash with the same type nearby. The isFilled check reads the cell's class,
  // while the black hole is worked out from the stored board.
  function canDrop(cell: HTMLElement, type: number): boolean {
    const place = at(cell, type);
    const covered = editorBlackHoleOwner(place.cells, place.row, place.col, BOARD_ROWS, place.columns);
    return place.placeable && !isFilled(cell) && !covered && !rules.touchesSameType(place);
  }

  // Several functions below name constants declared further down. That works because they run
  // later; calling one before its constant is set would throw.
  const bundle = createEditorGridRuntimeBundle({
    document,
    // The clock stands still at 1000, so checks against a suppress-click time give the same result
    // on every run.
    now: () => 1000,
    // The push returns the new length, which serves as the timer's handle: 1 for the first, 2 for
    // the second.
    startTimeout: (callback) => timers.push(callback),
    alertDialog: (message) => alerts.push(message),
    state: {
      interactionState: state,
      sessionGeneration: { sequence: () => 0 },
      recentPopupIsOpen: no,
      setRecentAnchor: nothing,
      beginPointerDrag: nothing,
      draggedType: () => null,
      pointerDragSuppressClickUntil: () => 0,
      currentWorld: () => session.currentWorld,
      campaignMode: () => screen.campaign,
      currentLevelSelection: selection,
      gridView: () => view,
      boardCommands: () => commands,
    },
    actions: {
      t: String,
      blockPreviewMarkupForType,
      // Page and body coordinates are the same here, so tests can use plain numbers without
      // scaling.
      clientToBodyPoint: (x, y) => ({ x, y }),
      rectToBodyRect: (rect) => rect,
      _cfgGetCurrentLevel: level,
      _editorLevelVariant: boards.variant,
      _editorVariantCells: boards.cellsForVariant,
      _editorBoardCells: boards.boardCells,
      _editorWriteBoardCell: boards.writeCell,
      _editorCurrentLevelKey: () => screen.levelId,
      _editorIsSecretMode: () => screen.secret,
      _editorIsReadOnly: isReadOnly,
      _editorPushBoardHistory: history.push,
      _editorMarkDirty: history.markDirty,
      _editorCanPlaceAtRow: canPlaceAtRow,
      _editorCanDropOnCell: canDrop,
      _editorSecretAllowsTypeAtCell: () => true,
      _editorCanSetBrickHiddenReward: (cell, type) => rules.canSetHiddenReward(at(cell, type)),
      _editorCanSetMysteryTarget: (cell, type) => rules.canSetMysteryTarget(at(cell, type)),
      // The cell is ignored: the rule searches the whole layout for a potion, leaving out the
      // excepted position.
      _editorPotionWouldConflict: (_cell, exceptPosition) => rules.hasPotion({ ...layout(), exceptPosition }),
      _editorLevelHasPotion: () => rules.hasPotion(layout()),
      // Writes to the shared state, where a later step of the grid or a test can read the dragged
      // type and its details.
      _editorSetLastDragged: (type, { details }) =>
        Object.assign(state, { lastDraggedBlock: type, lastDraggedDetails: details }),
      _editorUpdateBoardToolbar() {
        syncEditorBlackHoleOccupancy(editorGrid(document));
        commands.updateToolbar();
      },
      // Drawing, moving, placing and removing go to the real objects, so a test exercises the
      // actual path from gesture to stored board.
      _setCellBlock: (cell, value) => cellView.render(cell, value),
      _editorMoveBoardSelection: (...move) => commands.moveSelection(...move),
      _editorPlaceBlock: (...placement) => operations.placeBlock(...placement),
      _editorRemoveBlock: (...removal) => operations.removeBlock(...removal),
      _editorRefreshCellFromState: (...cell) => operations.refreshCellFromState(...cell),
      _editorRenderSecretRewardPreview: (...cell) => operations.renderSecretRewardPreview(...cell),
      // The index counts from 0 and the name from 1: index 0 reads "Official 1".
      _officialLevelDisplayName: (_world, _level, index) => `Official ${index + 1}`,
      _levelDisplayName: (_level, index) => `Level ${index + 1}`,
      // Finding a cell by screen point gives nothing, so gestures that depend on it have no target
      // here.
      _editorCellFromPoint: () => null,
      playLandSound: nothing,
      updateHeaderMapWorldTitle: nothing,
      // Wrapped so that the current held function is called; passing it directly would fix the one
      // that was there at the start.
      renewHighlight: () => held.renewHighlight(),
      _editorSyncPotionTile: nothing,
      _editorRememberRecentBlock: nothing,
      _editorShowHoverPreview: nothing,
      _editorClearHoverPreview: nothing,
      _editorUpdateVisualDrag: nothing,
      _editorEndVisualDrag: nothing,
      _editorUseBlockDragImage: nothing,
      _editorEnsureDragListeners: nothing,
      _editorDropBlockOnCell: nothing,
      _editorBreakCellVisual: nothing,
      _editorBeginRecentPointerHold: nothing,
      _editorCancelRecentPointerHold: nothing,
      _editorInitRecentPointerListeners: nothing,
      _editorOpenRecentPopup: nothing,
      _editorCloseRecentPopup: nothing,
      _editorSyncSecretMode: nothing,
      _editorApplyReadOnlyState: nothing,
    },
  });
  const cellView: EditorGridCellView = createEditorGridCellView(bundle.cellView);
  const operations: EditorBoardOperations = createEditorBoardOperations(bundle.boardOperations);
  const presenter: EditorGridPresenter = createEditorGridPresenter(bundle.presenter);
  // Object.assign extends bundle.interaction itself, so a selection factory from the test receives
  // the same ports as the view. Without a factory the idle selection stands in.
  const view: EditorGridInteractionView = createEditorGridInteractionView(
    Object.assign(bundle.interaction, {
      createSelection: (host: EditorGridSelectionHost): EditorGridSelection =>
        createSelection?.(bundle.interaction, host) ?? idleSelection(held),
    }),
  );
  // Given to both the board commands and the column controller, so the two write to the same
  // boards and mark the same history as changed.
  const shared = {
    isReadOnly,
    scopeModes: boards.modes,
    boardCellsForMode: boards.cellsForMode,
    setBoardCellsForMode: boards.setCellsForMode,
    markDirty: history.markDirty,
    renderGrid: presenter.render,
  };
  const visibleCols = () => state.visibleCols;
  const commands: EditorBoardCommands = createEditorBoardCommands(
    createEditorBoardCommandsRuntimePorts({
      document,
      state: { currentWorld: () => session.currentWorld, currentLevelSelection: selection, visibleCols },
      controllers: { boardHistory: () => history, gridView: () => view },
      actions: {
        ...shared,
        canPlaceAtRow,
        translate: String,
        cssAssetUrl: () => 'clue.png',
        currentLevelModel: level,
        currentLevelKey: () => screen.levelId,
        isSecretMode: () => screen.secret,
        levelVariant: boards.variant,
        boardCells: boards.boardCells,
        replaceBoardCells: boards.replaceCells,
        pushHistory: history.push,
        syncPotionTile: operations.syncPotionTile,
      },
    }),
  );
  const columns = createEditorColumnResizeController({
    ...shared,
    document,
    visibleCols,
    currentLevel: level,
    // The width lives in the shared state alone; placement checks, commands and handles read it
    // from there and see a new count at once.
    setVisibleCols: (count) => Object.assign(state, { visibleCols: count }),
    initGrid: view.init,
    scheduleResizeCells: nothing,
    updateSliderWarnings: nothing,
    updateMaxTypesWarning: nothing,
    setSliderVisual: nothing,
  });
  // No listeners are attached yet: a test that drags a handle has to call bind first.
  const handles = createEditorColumnHandlesController({
    document,
    isReadOnly,
    visibleCols,
    currentLevel: level,
    // Wrapped because browsers reject getComputedStyle when it is called as a method of another
    // object, as it would be on these deps.
    getComputedStyle: (element) => getComputedStyle(element),
    // Pointer distances count one to one: with the default sizes, 54px make one column.
    clientToRenderedBodyPoint: (x, y) => ({ x, y }),
    setColsFromUI: columns.setFromUI,
    beginHistoryGroup: history.beginGroup,
    endHistoryGroup: history.endGroup,
  });
  // Has to come after the view and presenter exist, since it calls both: cells are built if their
  // number doesn't fit eight columns, and then the board is drawn.
  columns.setVisible(8, true);

  function cell(r: number, c: number): HTMLElement {
    const found = gridCellAt(editorGrid(document), r, c);
    // A wrong position fails here with its coordinates instead of as a null further on. Columns
    // count from 0, so with eight of them 0,8 throws.
    if (!found) throw new Error(`No cell at ${r},${c}`);
    return found;
  }
  // Places by block id through the same operation the editor uses, so its rules and side effects
  // apply. A position outside the grid throws before anything is placed.
  const put = (r: number, c: number, id: string, options?: PlaceBlockOptions) =>
    operations.placeBlock(cell(r, c), r, c, blockIdToIndex(id), options);

  // The objects state, held, alerts and timers are handed out live, not as copies: tests can read
  // what happened and change what the grid sees next.
  return {
    ...opened,
    state,
    held,
    alerts,
    timers,
    operations,
    commands,
    columns,
    handles,
    presenter,
    view,
    level,
    cell,
    put,
  };
}
