/*
 * Follows one pointer from press to release and moves, places or removes a block accordingly. A
 * single record is held at a time: a press arms it, the first clear movement activates it, and
 * release, cancel, blur or a lost source all end it through `finish`. Until the release only
 * marks, the shared drag state and the drag view change, not the level. A release over a cell
 * tries to drop the block there; elsewhere it takes a board block away, or the content out of its
 * container, and a palette block is simply let go.
 */
import type { BlockType } from '../../game/board/types';
import { contentOf } from '../board/cell-values';
import type { EditorBoardOperations } from '../board/operations';
import type { EditorBoardDocument } from '../document/board-document';
import type { EditorId } from '../document/types';
import { capturePointer, consume } from '../events';
import { CELL_MARK, cellKey, isFilled } from '../grid/cells';
import type { EditorBreakCellView } from './break-view';
import type { EditorBoardDragView } from './drag-view';
import type { EditorDropTargetController } from './drop-target';
import { cellPayload } from './payload';
import type { EditorBoardPlacementController } from './placement-controller';
import { dataTransfer, sourceKey } from './transfer';
import type { ClientPoint, EditorDragState, MaybeCell, PointerDragPayload } from './types';

const START_DISTANCE_PX = 10;
/** On a palette tile, a steeper movement is the wish to scroll. */
const SCROLL_SLOPE = 1.2;
/** The platform sends a click after the release; it must neither place a block nor select a tile. */
const CLICK_SUPPRESSION_MS = 650;
const POINTER_TYPES: readonly string[] = ['mouse', 'touch', 'pen'];

export interface EditorPointerDragDeps
  extends Pick<EditorBoardDocument, 'boardCells' | 'writeCell'>,
    Pick<EditorBoardOperations, 'refreshCellFromState' | 'removeBlock' | 'syncPotionTile'>,
    Pick<EditorBoardPlacementController, 'canDropOnCell'> {
  readonly document: Document;
  readonly window: Pick<Window, 'addEventListener' | 'removeEventListener'>;
  readonly state: EditorDragState;
  readonly dragView: Pick<EditorBoardDragView, 'cellFromPoint' | 'start' | 'update' | 'end'> | null;
  now(): number;
  currentLevelKey(): EditorId | null;
  pushHistory(): void;
  markDirty(): void;
  updateToolbar(): void;
  dropBlockOnCell: EditorDropTargetController['drop'];
  breakCellVisual: EditorBreakCellView['show'];
  isReadOnly(): boolean;
  secretDisablesType(type: BlockType): boolean;
  cancelRecentPointerHold(): void;
  closeRecentPopup(): void;
  hideBlockTooltip(options: { immediate: boolean }): void;
}

export interface PointerDragRecord {
  pointerId: number;
  /**
   * Stays fixed, so that the distance is measured from the press and not from the last movement.
   */
  press: ClientPoint;
  payload: PointerDragPayload;
  /**
   * The level that was open at the press. A block from the board is lost once another level is
   * open, because the same position would then mean another cell.
   */
  levelKey: EditorId | null;
  captureElement: Element;
  /** False while the press may still become a click. */
  active: boolean;
}

/** Drags a block from the palette or the board with a mouse, a finger or a pen. */
export interface EditorPointerBlockDrag {
  /** Arms the drag; it starts with the first clear movement. */
  begin(press: PointerEvent, payload: PointerDragPayload | null | undefined): void;
  payloadFromCell(cell: MaybeCell): PointerDragPayload | null;
  dataTransfer: typeof dataTransfer;
  /** Takes the hidden reward or mystery target out of the payload's cell, as an undo step. */
  detachSource(payload: PointerDragPayload): boolean;
  /** True for a handled drop, and when something taken out of its cell was thrown off the board. */
  finish(commit: boolean, clientX?: number, clientY?: number): boolean;
  shouldUsePointer(event: { pointerType?: string }): boolean;
  /** Puts a held block back. Answers whether there was one. */
  cancel(): boolean;
  release(): void;
  readonly drag: PointerDragRecord | null;
  /** On the page's clock. */
  readonly suppressClickUntil: number;
}

/**
 * An event that names no pointer type is let through; a named type outside the list is refused.
 */
const shouldUsePointer = ({ pointerType }: { pointerType?: string }): boolean =>
  !pointerType || POINTER_TYPES.includes(pointerType);

/** A finger or a pen that goes up or down on the palette scrolls it. A mouse never does. */
function isClearMovement({ press, payload }: PointerDragRecord, pointer: PointerEvent): boolean {
  const dx = Math.abs(pointer.clientX - press.clientX);
  const dy = Math.abs(pointer.clientY - press.clientY);
  // With 10 pixels sideways, 12 down still drags and 13 scrolls. The whole way since the press is
  // judged at each movement, so a finger that began downwards can still start the drag by going
  // far enough sideways.
  const scrolls = payload.sourceCell === null && pointer.pointerType !== 'mouse' && dy > SCROLL_SLOPE * dx;
  // The distance is the straight line: 6 across and 8 down make exactly 10, which is enough.
  return Math.hypot(dx, dy) >= START_DISTANCE_PX && !scrolls;
}

export function createEditorPointerBlockDrag(deps: EditorPointerDragDeps): EditorPointerBlockDrag {
  const { document, window } = deps;
  let drag: PointerDragRecord | null = null;
  let suppressClickUntil = 0;

  // Null resets the three fields to the state without a drag, so that nothing later takes a
  // finished drag for a running one.
  function setDragFlags(payload: PointerDragPayload | null): void {
    const { state } = deps;
    state.dragSourceCell = payload?.sourceCell ?? null;
    state.dragFromGrid = state.dragSourceCell !== null;
    state.draggingHiddenReward = payload?.hiddenRewardSource ?? false;
  }

  function activate(armed: PointerDragRecord, pointer: ClientPoint): void {
    const { payload } = armed;
    // From here on the release is consumed and the click after it suppressed.
    armed.active = true;
    deps.cancelRecentPointerHold();
    deps.closeRecentPopup();
    deps.hideBlockTooltip({ immediate: true });
    setDragFlags(payload);
    if (payload.sourceCell) payload.sourceElement.classList.add(CELL_MARK.dragging);
    deps.dragView?.start(pointer, payload.blockIdx, payload.details);
  }

  /** An undo, a key or another level may take the block away while it is held. */
  function hasLostSource({ payload, levelKey }: PointerDragRecord): boolean {
    const { sourceCell, sourceElement, blockIdx, hiddenRewardSource } = payload;
    // A palette tile is no cell of the level, so no change on the board can take it away.
    if (!sourceCell) return false;
    const value = deps.boardCells(levelKey)[sourceKey(sourceCell)];
    if (levelKey !== deps.currentLevelKey() || value === undefined) return true;
    // Derived from the present value in the same way as at the press. If a container has been
    // emptied meanwhile, its own type now stands where its content's type was, and the drag ends.
    // A change of details alone, such as a brick's colour, goes unnoticed.
    const held = cellPayload(sourceElement, value);
    return held.blockIdx !== blockIdx || held.hiddenRewardSource !== hiddenRewardSource;
  }

  function onMove(event: PointerEvent): void {
    // A second finger has another id and neither moves nor ends the drag.
    if (!drag || event.pointerId !== drag.pointerId) return;
    if (hasLostSource(drag)) {
      finish(false);
      return;
    }
    if (!drag.active) {
      if (!isClearMovement(drag, event)) return;
      activate(drag, event);
    }
    // Movements before the start are not consumed, so the page can still take them for scrolling.
    consume(event);
    deps.dragView?.update(event);
  }

  function onRelease(event: PointerEvent): void {
    if (!drag || event.pointerId !== drag.pointerId) return;
    if (drag.active) consume(event);
    finish(true, event.clientX, event.clientY);
  }

  function onCancel(event: PointerEvent): void {
    if (event.pointerId === drag?.pointerId) finish(false);
  }

  function onBlur(): void {
    // Counts as a cancel: the block stays where it was, even if the pointer is still down.
    finish(false);
  }

  function begin(press: PointerEvent, payload: PointerDragPayload | null | undefined): void {
    if (deps.isReadOnly() || drag || !payload) return;
    // Asked only for palette tiles: a block that already lies on the board can be picked up even
    // if its type is disabled.
    if (!payload.sourceCell && deps.secretDisablesType(payload.blockIdx)) return;
    // `isPrimary` is compared with false, so that an event without the field passes.
    if (!shouldUsePointer(press) || press.button !== 0 || press.isPrimary === false) return;
    const { pointerId, clientX, clientY } = press;
    const captureElement = payload.sourceElement;
    const levelKey = deps.currentLevelKey();
    drag = { pointerId, press: { clientX, clientY }, payload, levelKey, captureElement, active: false };
    capturePointer(captureElement, pointerId);
    // Listening on the document keeps the drag going even if the capture fails. The listener must
    // not be passive, or `consume` could not prevent scrolling.
    document.addEventListener('pointermove', onMove, { capture: true, passive: false });
    document.addEventListener('pointerup', onRelease, true);
    document.addEventListener('pointercancel', onCancel, true);
    window.addEventListener('blur', onBlur);
  }

  /** Opens an undo step, which stays open until the document is next marked dirty. */
  function takeOut({ hiddenRewardSource, sourceCell, sourceElement }: PointerDragPayload): boolean {
    const key = deps.currentLevelKey();
    if (!hiddenRewardSource || !sourceCell || key === null) return false;
    const value = deps.boardCells(key)[sourceKey(sourceCell)];
    const content = value === undefined ? null : contentOf(value);
    if (!content) return false;
    // Comes after every check and before the write: a refusal leaves no empty undo step, and the
    // step keeps the cell as it was with its content.
    deps.pushHistory();
    deps.writeCell(key, sourceKey(sourceCell), content.emptied);
    deps.refreshCellFromState(sourceElement, sourceCell.r, sourceCell.c);
    return true;
  }

  function settle(): void {
    // Closes the undo step, so it has to follow the last change that belongs to the step.
    deps.markDirty();
    deps.syncPotionTile();
    deps.updateToolbar();
  }

  function detachSource(payload: PointerDragPayload): boolean {
    // Taking out is a whole step here. `dropOn` calls `takeOut` directly instead, because its step
    // must stay open until the block has landed.
    const detached = takeOut(payload);
    if (detached) settle();
    return detached;
  }

  function dropOn(target: HTMLElement, payload: PointerDragPayload): boolean {
    const { blockIdx, sourceCell, hiddenRewardSource, details } = payload;
    // Let go over its own cell, a block stays there and no undo step arises.
    if (cellKey(target) === sourceKey(sourceCell)) return false;
    // Asked before anything is taken out, so that a refused drop leaves the content in its
    // container.
    if (!deps.canDropOnCell(target, blockIdx, sourceCell)) return false;
    if (hiddenRewardSource && !takeOut(payload)) return false;
    // Made like a native drag's data, so that both kinds of drag can end in the same drop code.
    // The flag tells it that the source cell has already lost the content.
    const event = { dataTransfer: dataTransfer(blockIdx, sourceCell, hiddenRewardSource, details) };
    const handled = deps.dropBlockOnCell(event, target);
    // Only now, so that taking out and landing are undone together.
    if (hiddenRewardSource) settle();
    return handled;
  }

  function throwOff(payload: PointerDragPayload, point: ClientPoint): boolean {
    const { blockIdx, sourceCell, sourceElement } = payload;
    if (!sourceCell) return false;
    if (payload.hiddenRewardSource) {
      const detached = detachSource(payload);
      // The cell is not passed along, since its own block stays and only the content breaks.
      if (detached) deps.breakCellVisual(null, blockIdx, point);
      return detached;
    }
    // Runs before the removal, while the element still shows the block.
    deps.breakCellVisual(sourceElement, blockIdx, point);
    deps.removeBlock(sourceCell.r, sourceCell.c);
    // False although the block is gone: true is kept for content that was taken out of its cell.
    return false;
  }

  function cleanUp(ended: PointerDragRecord): void {
    // The capture flag must match the one used in `begin`, or the listener would stay on the
    // document.
    document.removeEventListener('pointermove', onMove, true);
    document.removeEventListener('pointerup', onRelease, true);
    document.removeEventListener('pointercancel', onCancel, true);
    window.removeEventListener('blur', onBlur);
    capturePointer(ended.captureElement, ended.pointerId, false);
    ended.payload.sourceElement.classList.remove(CELL_MARK.dragging);
    deps.dragView?.end();
    setDragFlags(null);
    drag = null;
    // A press that never became a drag ends here, so its click still places or selects. After a
    // real drag ending at 1000, clicks are ignored until 1650.
    if (!ended.active) return;
    suppressClickUntil = deps.now() + CLICK_SUPPRESSION_MS;
    deps.state.recentSuppressClickUntil = suppressClickUntil;
  }

  function finish(commit: boolean, clientX = Number.NaN, clientY = Number.NaN): boolean {
    // Kept aside because `cleanUp` sets `drag` to null.
    const ended = drag;
    if (!ended) return false;
    // The clean-up also runs after an early return or an error in the drop, so no listener or mark
    // is left behind. It comes last, so the drop still sees the drag flags in the shared state.
    try {
      if (!commit || !ended.active || deps.isReadOnly() || hasLostSource(ended)) return false;
      const target = deps.dragView?.cellFromPoint(clientX, clientY);
      return target ? dropOn(target, ended.payload) : throwOff(ended.payload, { clientX, clientY });
    } finally {
      cleanUp(ended);
    }
  }

  return {
    begin,
    payloadFromCell(cell) {
      if (!cell || !isFilled(cell)) return null;
      const value = deps.boardCells(deps.currentLevelKey())[cellKey(cell)];
      return value === undefined ? null : cellPayload(cell, value);
    },
    dataTransfer,
    detachSource,
    finish,
    shouldUsePointer,
    cancel() {
      // A press that goes on would open the recent blocks under what comes next.
      deps.cancelRecentPointerHold();
      // Read before `finish` clears the record. A press that is only armed does not count as a
      // held block.
      const held = drag?.active ?? false;
      finish(false);
      return held;
    },
    release() {
      finish(false);
      // Has to follow `finish`, which sets a new time when it ends an active drag.
      suppressClickUntil = 0;
    },
    // A getter, because the variable is replaced with each drag; a plain property would keep the
    // null from the start.
    get drag() {
      return drag;
    },
    get suppressClickUntil() {
      return suppressClickUntil;
    },
  };
}
