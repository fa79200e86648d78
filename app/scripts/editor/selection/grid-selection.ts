/*
 * Joins the set of selected blocks, the pointer gestures and the board's move and delete calls
 * into one selection for the editor grid. A press can start an area or a drag, both run by the
 * same pointer follower, while clicks and directional steps change the set directly. The state
 * kept here is the fixed corner of such an extension and a flag that is up while the board moves
 * blocks. The positions belong to one level and read as empty on another.
 */
import { authoredCellDetails } from '../../rules/authored-cell';
import { isEditorBlackHole } from '../board/black-hole-layout';
import { cellPosition } from '../document/records';
import { type CellPlace, cellKey, cellOwnerKey, cellPlace, isFilled, positionKey } from '../grid/cells';
import type { EditorGridInteractionPorts } from '../grid/interaction-ports';
import type { EditorGridSelection, EditorGridSelectionHost } from '../grid/selection-contract';
import { createSelectionPointer } from './pointer-gesture';
import { createSelectedBlocks } from './selected-blocks';
import { planSelectionDrag } from './selection-drag';

const AREA_THRESHOLD_PX = 6;
const AREA_SUPPRESS_CLICK_MS = 100;

export function createEditorGridSelection(
  ports: EditorGridInteractionPorts,
  host: EditorGridSelectionHost,
): EditorGridSelection {
  const selected = createSelectedBlocks(ports, host);
  const pointer = createSelectionPointer(ports, selected);
  /** The fixed corner while the keyboard or a controller extends the selection. */
  let directionalAnchor: { place: CellPlace; levelKey: unknown } | null = null;
  let preserveSelectionOnRender = false;

  // Counts positions even if their block has gone since, unlike `selectionPositions`, which leaves
  // those out.
  const hasSelection = () => selected.current().length > 0;
  const valueAt = (position: string) => ports._editorBoardCells(ports._editorCurrentLevelKey())[position];

  const isMainPress = (event: PointerEvent) =>
    !ports._editorIsReadOnly() && event.button === 0 && event.isPrimary && !event.altKey && !event.metaKey;

  function finishSelectionExtension(): void {
    directionalAnchor = null;
    if (selected.dropFrame()) selected.paint();
  }

  function select(positions: readonly string[]): void {
    directionalAnchor = null;
    selected.dropFrame();
    selected.select(positions);
    host.refreshCursorPreview();
  }

  function clearSelection(): boolean {
    // An area may hold no block, but the player sees its frame.
    const hadFrame = selected.dropFrame();
    // Uses `held` rather than `current`, so a selection left on another level counts too. It must
    // be read before `stop` and `select` wipe what it looks at.
    const present = hadFrame || pointer.phase() === 'active' || selected.held().positions.length > 0;
    pointer.stop();
    select([]);
    return present;
  }

  // Answers null when there is nothing to move or the board is read-only, false when the board
  // refuses the step, and true once the blocks have moved.
  function moveSelection(dr: number, dc: number): boolean | null {
    const positions = selected.current();
    if (positions.length === 0 || ports._editorIsReadOnly()) {
      clearSelection();
      return null;
    }
    finishSelectionExtension();
    // Up only during the board call, and lowered in `finally` so that a refusal or an exception
    // can't leave it set.
    preserveSelectionOnRender = true;
    try {
      if (!ports._editorMoveBoardSelection(positions, dr, dc)) return false;
    } finally {
      preserveSelectionOnRender = false;
    }
    // The selection follows its blocks: 13,1 moved by -3 rows and 1 column becomes 10,2.
    selected.select(positions.map(cellPosition).map(({ row, col }) => positionKey(row + dr, col + dc)));
    return true;
  }

  function deleteSelection(cell?: HTMLElement | null): boolean {
    const positions = selected.stored(cell);
    // A given cell outside the selection answers false and changes nothing. Without a cell,
    // positions whose blocks are all gone are cleared, which answers true.
    if (positions.length === 0) return !cell && hasSelection() && clearSelection();
    if (ports._editorIsReadOnly()) return true;
    pointer.stop();
    ports._editorCancelRecentPointerHold();
    ports._editorCloseRecentPopup();
    // One history entry goes in before the loop and the removals skip theirs, so a single undo
    // brings back the whole selection.
    ports._editorPushBoardHistory();
    for (const { row, col } of positions.map(cellPosition)) {
      ports._editorRemoveBlock(row, col, { skipHistory: true, skipSync: true });
    }
    clearSelection();
    ports._editorMarkDirty();
    ports._editorSyncPotionTile();
    ports._editorUpdateBoardToolbar();
    return true;
  }

  function beginAreaSelection(event: PointerEvent, cell: HTMLElement): boolean {
    const anchor = cellPlace(cell);
    if (!isMainPress(event) || event.pointerType !== 'mouse') return false;
    if (!ports._editorCanPlaceAtRow(anchor.r) || (isFilled(cell) && !event.shiftKey)) return false;
    finishSelectionExtension();
    // Fixed at the press. Each move selects this base plus the current rectangle, so blocks drop
    // out again when the rectangle shrinks.
    const base = event.ctrlKey ? selected.current() : [];
    pointer.begin(event, cell, {
      thresholdPx: AREA_THRESHOLD_PX,
      suppressClickMs: AREA_SUPPRESS_CLICK_MS,
      activate: () => ports._editorClearHoverPreview(cell),
      move({ clientX, clientY }) {
        const target = ports._editorCellFromPoint(clientX, clientY);
        if (!target) return;
        ports._editorClearHoverPreview(target);
        selected.selectArea(anchor, target, base);
      },
    });
    return true;
  }

  function beginSelectionDrag(press: PointerEvent, cell: HTMLElement): boolean {
    if (!isMainPress(press) || press.shiftKey || press.ctrlKey) return false;
    const position = cellKey(cell);
    const value = valueAt(position);
    const isGrownHole = isEditorBlackHole(value) && Number(authoredCellDetails(value)?.blackHoleSize) > 1;
    // A grown black hole can be dragged without being selected first; other blocks have to be in
    // the selection already.
    if (isGrownHole && !selected.current().includes(position)) selected.select([position]);
    const positions = selected.stored(cell);
    if (positions.length === 0) return false;
    finishSelectionExtension();
    const plan = planSelectionDrag(ports, { moveSelection, deleteSelection }, { press, cell, positions });
    pointer.begin(press, cell, plan);
    return true;
  }

  return {
    hasSelection,
    clearSelection,
    moveSelection,
    deleteSelection,
    finishSelectionExtension,
    beginAreaSelection,
    beginSelectionDrag,
    selectionPositions: selected.stored,
    paintSelection: selected.paint,
    cancelGesture: pointer.cancel,
    gesture: pointer.phase,
    selectionSuppressClickUntil: pointer.suppressClickUntil,
    gestureEndedWith: pointer.endedWith,
    // Handed out as a function, because a plain property would keep the value from creation.
    preserveSelectionOnRender: () => preserveSelectionOnRender,

    selectByClick(cell, toggle) {
      const position = cellKey(cell);
      const before = toggle ? selected.current() : [];
      select(
        before.includes(position) ? before.filter((other) => other !== position) : [...before, position],
      );
    },

    selectCell(cell, { preserve = false, toggle = false } = {}) {
      if (!cell || ports._editorIsReadOnly()) return false;
      const position = cellOwnerKey(cell);
      if (valueAt(position) === undefined) return false;
      const isSelected = selected.current().includes(position);
      // `preserve` wins over `toggle`: a cell that is already selected then leaves a selection of
      // several blocks untouched.
      if (!(isSelected && preserve)) select(isSelected && toggle ? [] : [position]);
      return true;
    },

    extendSelection(from, to) {
      if (!from || !to || ports._editorIsReadOnly()) return false;
      const levelKey = ports._editorCurrentLevelKey();
      // `from` matters only for the first step on a level. Later steps keep that corner until the
      // extension is finished or another selection replaces it.
      if (directionalAnchor?.levelKey !== levelKey) directionalAnchor = { place: cellPlace(from), levelKey };
      selected.selectArea(directionalAnchor.place, to);
      return true;
    },
  };
}
