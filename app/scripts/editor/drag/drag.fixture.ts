/*
 * Wires the drag controllers to one grid, one page and one shared `state`, so that a test can send
 * pointer events and read the resulting board. The controllers are built in order of need:
 * placement, tooltip and break view feed the runtime ports, the ports feed the drag views, and the
 * palette comes last because it takes `pointerDrag` and `hover`. A press on a tile or a grid cell
 * goes to `pointerDrag`, and a drop comes back through `dropTarget`. The page must already hold
 * what `openGrid` sets up, and the palette is mounted before `tile` can find anything.
 */
import { createBlockPreviewMarkup } from '../../game/render/block-preview-markup';
import { createBlockTextureCaches } from '../../game/render/textures/block-texture-caches';
import { BLOCK_DEFS, blockIdToIndex } from '../../rules/block-table';
import { extendPorts } from '../../runtime/extend-ports';
import type { EdgeRect } from '../../runtime/logical-viewport';
import { createEditorBoardPlacementRules } from '../board/placement-rules';
import { nothing } from '../document/document.fixture';
import type { EditorBoard } from '../document/types';
import { createEditorGridCellView } from '../grid/cell-view';
import { editorGrid, GRID_CELL_SELECTOR } from '../grid/cells';
import { openGrid } from '../grid/grid.fixture';
import { createEditorBlockTooltip } from '../palette/block-tooltip';
import { createEditorPaletteView } from '../palette/palette-view';
import { createEditorPaletteRuntimePorts } from '../palette/runtime-bundle';
import { paletteTiles, tileType } from '../palette/tiles';
import { createEditorBlockTooltipData } from '../palette/tooltip-data';
import { createEditorBreakCellView } from './break-view';
import { createEditorBoardDragView, type EditorBoardDragView } from './drag-view';
import { createEditorDropTargetController, type EditorDropTargetController } from './drop-target';
import { createEditorBoardHoverController, type EditorBoardHoverController } from './hover-controller';
import { createEditorBoardPlacementController } from './placement-controller';
import { createEditorPointerBlockDrag } from './pointer-drag';
import { createEditorBoardDragRuntimePorts } from './runtime-ports';
import type { EditorDragState } from './types';

/** Palette, tooltip and drags over a real grid, document and history, showing this board. */
export function openDragBoard(board: EditorBoard = {}, translate: (key: string) => string = String) {
  const grid = openGrid(board);
  const { screen, boards, history, operations } = grid;
  const remembered: number[] = [];
  // One object is handed to every controller, so a block selected through `hover` is the one that
  // the palette and the drop target see. Replacing it instead of changing its fields would part
  // them.
  const state: EditorDragState = {
    lastDraggedBlock: null,
    lastDraggedDetails: null,
    brickColorByType: {},
    dragSourceCell: null,
    dragFromGrid: false,
    draggingHiddenReward: false,
    dropWasHandled: false,
    recentSuppressClickUntil: 0,
  };
  const markup = createBlockPreviewMarkup({
    ...createBlockTextureCaches(BLOCK_DEFS.length),
    translate,
    escapeHtml: String,
    getSkullShieldCount: () => 0,
    getBombRadiusBonus: () => 0,
    blackHoleArtUrls: () => ({ halo: '', core: '', orbit: '' }),
  });
  // Ports that several controllers need alike. The level and the read-only flag are functions over
  // `screen`, so a test that sets `screen.levelId` to `b` in the middle of a drag is noticed at
  // the next call.
  const page = {
    ...markup,
    document,
    window,
    translate,
    state,
    now: () => Date.now(),
    isReadOnly: () => screen.readOnly,
    currentLevelKey: () => screen.levelId,
    boardCells: boards.boardCells,
    getComputedStyle: (element: Element) => getComputedStyle(element),
    // A frame is a 16 ms timeout, so faked timers can run it: advancing by 20 ms is enough for one
    // frame. `cancelFrame` has to clear the same kind of handle.
    requestFrame: (callback: () => void) => window.setTimeout(callback, 16),
    cancelFrame: (frame: number) => window.clearTimeout(frame),
  };
  // Window and body coordinates coincide here, so a cell box at 120, 600 gives a ghost at 120, 600
  // with no conversion to allow for.
  const point = (x: number, y: number) => ({ x, y });
  const rect = (box: EdgeRect) => box;

  const placement = createEditorBoardPlacementController({
    ...page,
    rules: createEditorBoardPlacementRules(),
    visibleCols: 8,
    isSecretMode: () => screen.secret,
    secretAllowsTypeAtCell: () => true,
  });
  const { dataForBlock } = createEditorBlockTooltipData(page);
  // Kept in an object and returned, so that a test can switch `isController` after the tooltip has
  // been built.
  const device = { isController: true };
  const tooltip = createEditorBlockTooltip({
    ...page,
    dataForBlock,
    tutorialIsOpen: () => false,
    isControllerActive: () => device.isController,
    startTimeout: (callback, ms) => window.setTimeout(callback, ms),
    cancelTimeout: (timer) => window.clearTimeout(timer),
  });
  const breakView = createEditorBreakCellView({
    ...page,
    clientToBodyPoint: point,
    rectToBodyRect: rect,
    playMatchSound: nothing,
    // A constant in place of chance makes each break animation scatter in the same way.
    random: () => 0.5,
  });
  const ports = createEditorBoardDragRuntimePorts({
    ...page,
    ...placement,
    ...operations,
    cellView: createEditorGridCellView(markup),
    // The ports are built before `dragView` and `hover` exist, and these two in turn need the
    // ports. The getters put off the reading; reading either one while the ports are being built
    // would throw, because the constants are not yet initialised.
    get dragView() {
      return dragView;
    },
    get hoverController() {
      return hover;
    },
    clientToRenderedBodyPoint: point,
    rectToRenderedBodyRect: rect,
    writeCell: boards.writeCell,
    pushHistory: history.push,
    markDirty: history.markDirty,
    // An arrow function for the same reason as the getters: `dropTarget` is looked up at the drop,
    // not now.
    dropBlockOnCell: (event, cell) => dropTarget.drop(event, cell),
    breakCellVisual: breakView.show,
    hideBlockTooltip: tooltip.hide,
    // Records each type reported as recently used, so a test can tell that a refused drop reported
    // none.
    rememberRecentBlock: (type) => remembered.push(type),
    secretDisablesType: () => false,
    updateToolbar: nothing,
    cancelRecentPointerHold: nothing,
    closeRecentPopup: nothing,
  });
  const dragView: EditorBoardDragView = createEditorBoardDragView(ports.boardDragView);
  const hover: EditorBoardHoverController = createEditorBoardHoverController(ports.boardHover);
  const dropTarget: EditorDropTargetController = createEditorDropTargetController(ports.dropTarget);
  const pointerDrag = createEditorPointerBlockDrag(ports.pointerDrag);
  const palette = createEditorPaletteView(
    createEditorPaletteRuntimePorts(
      extendPorts(page, {
        pointerDrag,
        AbortSource: AbortController,
        setLastDragged: hover.setLastDragged,
        bindBlockTooltip: tooltip.bind,
        hideBlockTooltip: tooltip.hide,
        positionBlockTooltip: tooltip.position,
        hideSpeedTooltip: nothing,
        hideVarietyTooltip: nothing,
        hideTimeTooltip: nothing,
        positionSpeedTooltip: nothing,
        positionVarietyTooltip: nothing,
        positionTimeTooltip: nothing,
        ensureRandomPreviews: nothing,
        syncSecretPalette: nothing,
      }),
    ),
  );
  palette.mount();
  // Listens in the capture phase, so the drag begins before handlers on the cells themselves see
  // the press.
  editorGrid(document)?.addEventListener(
    'pointerdown',
    (press) => {
      // The press usually hits something inside a cell, so the search goes upwards. A press
      // between cells gives null, which `payloadFromCell` has to accept.
      const cell =
        press.target instanceof Element ? press.target.closest<HTMLElement>(GRID_CELL_SELECTOR) : null;
      pointerDrag.begin(press, pointerDrag.payloadFromCell(cell));
    },
    true,
  );

  // Finds a palette tile by block id. An unknown id or a tile that is not shown throws here,
  // rather than letting a later event go nowhere.
  function tile(id: string): HTMLElement {
    const found = paletteTiles(document).find((each) => tileType(each) === blockIdToIndex(id));
    if (!found) throw new Error(`No tile for ${id}`);
    return found;
  }

  const views = { placement, hover, dragView, dropTarget, pointerDrag, breakView, palette, tooltip };
  return { ...grid, ...views, state, markup, remembered, dataForBlock, device, tile };
}
