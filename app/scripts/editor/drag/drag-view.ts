/*
 * Shows a ghost of the dragged block that floats under the pointer and snaps onto a cell that
 * accepts it. `start` builds the ghost and books one frame, `update` asks the hover controller
 * about the target and places the ghost, and `end` undoes both. They share the `drag` record,
 * which is null between drags, so that late moves do nothing. For native drags the document
 * listeners, once bound, call `update` and `end`.
 */
import type { BlockType } from '../../game/board/types';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import type { LogicalViewport } from '../../runtime/logical-viewport';
import { CELL_MARK, DEFAULT_CELL_SIZE } from '../grid/cells';
import { editorCellSize, gridCellFromPoint, type StyleReader } from './geometry';
import type { EditorBoardHoverController } from './hover-controller';
import type { BlockDetails, ClientPoint, EditorDragState, MaybeCell } from './types';

const FLOATING_SCALE = 1.02;
const REFUSED_SCALE = 0.94;

export interface EditorBoardDragViewDeps
  extends Pick<LogicalViewport, 'clientToRenderedBodyPoint' | 'rectToRenderedBodyRect'>,
    Pick<BlockPreviewMarkup, 'blockPreviewMarkupForType'>,
    Pick<EditorBoardHoverController, 'applyTargetState'> {
  readonly document: Document;
  readonly state: Pick<EditorDragState, 'dragSourceCell' | 'dropWasHandled'>;
  requestFrame(callback: () => void): number;
  cancelFrame(frame: number): void;
  getComputedStyle: StyleReader;
  isReadOnly(): boolean;
}

type NativeDragStart = ClientPoint & { dataTransfer?: Pick<DataTransfer, 'setDragImage'> | null };

/** The ghost that follows a dragged block, and the marks of the cell under it. */
export interface EditorBoardDragView {
  /** Starts the ghost of a native drag, in place of the platform's own picture. */
  useDragImage(event: NativeDragStart, type: BlockType, details?: BlockDetails | null): void;
  start(event: ClientPoint, type: BlockType, details?: BlockDetails | null): void;
  update(event: ClientPoint, explicitCell?: MaybeCell): void;
  end(): void;
  cellFromPoint(x: number, y: number): HTMLElement | null;
  setActiveCell(cell: MaybeCell, invalid?: boolean): void;
  /** Lets the ghost follow a native drag over the whole page. */
  bindListeners(): void;
  release(): void;
  /** Null while no drag runs. */
  blockIdx(): BlockType | null;
  activeCell(): HTMLElement | null;
}

export function createEditorBoardDragView(deps: EditorBoardDragViewDeps): EditorBoardDragView {
  const { document } = deps;
  let drag: { ghost: HTMLElement; type: BlockType; pointer: ClientPoint } | null = null;
  let activeCell: HTMLElement | null = null;
  let blankImage: HTMLElement | null = null;
  let firstFrame: number | null = null;

  function addToBody(className: string): HTMLElement {
    const element = document.createElement('div');
    element.className = className;
    return document.body.appendChild(element);
  }

  function setActiveCell(cell: MaybeCell, invalid = false): void {
    // Staying on the same cell leaves its marks in place; only the refusal mark is then switched
    // on or off.
    if (activeCell !== cell) activeCell?.classList.remove(CELL_MARK.dragOver, CELL_MARK.invalidDrop);
    activeCell = cell ?? null;
    activeCell?.classList.add(CELL_MARK.dragOver);
    activeCell?.classList.toggle(CELL_MARK.invalidDrop, invalid);
  }

  function place(ghost: HTMLElement, left: number, top: number, scale: number): void {
    // The translation comes first so that the scale doesn't shrink or stretch the distance.
    ghost.style.transform = `translate3d(${left}px, ${top}px, 0) scale(${scale})`;
  }

  function float(ghost: HTMLElement, pointer: ClientPoint, scale: number): void {
    const { x, y } = deps.clientToRenderedBodyPoint(pointer.clientX, pointer.clientY);
    // Centres the ghost on the pointer: 40 wide at x = 100, it starts at 80. `offsetWidth` ignores
    // the transform, so the scale doesn't shift the centre; the default size serves while there is
    // no layout.
    const half = (ghost.offsetWidth || DEFAULT_CELL_SIZE) / 2;
    place(ghost, x - half, y - half, scale);
  }

  function update(pointer: ClientPoint, explicitCell?: MaybeCell): void {
    // Coordinates that aren't finite leave the ghost where it was.
    if (!drag || !Number.isFinite(pointer.clientX) || !Number.isFinite(pointer.clientY)) return;
    const { ghost, type } = drag;
    // A cell named by the caller wins over the one found under the pointer.
    const cell = explicitCell ?? gridCellFromPoint(document, pointer.clientX, pointer.clientY);
    const { canDrop, invalid } = deps.applyTargetState(cell, type, deps.state.dragSourceCell, false);
    if (cell && canDrop) {
      const { left, top } = deps.rectToRenderedBodyRect(cell.getBoundingClientRect());
      place(ghost, left, top, 1);
    } else {
      float(ghost, pointer, invalid ? REFUSED_SCALE : FLOATING_SCALE);
    }
    ghost.classList.toggle('snapped', canDrop);
    ghost.classList.toggle('invalid', invalid);
    // Kept for the first frame, which may run after several moves.
    drag.pointer = pointer;
  }

  function end(): void {
    // Without this the frame of a drag that is over would stay booked. Calling `end` with no drag
    // running is harmless, and `start` relies on that.
    if (firstFrame !== null) deps.cancelFrame(firstFrame);
    firstFrame = null;
    setActiveCell(null);
    drag?.ghost.remove();
    drag = null;
  }

  function start(pointer: ClientPoint, type: BlockType, details: BlockDetails | null = null): void {
    // Ends a drag that is still running first, so there is never more than one ghost.
    end();
    deps.state.dropWasHandled = false;
    const size = `${editorCellSize(document, (element) => deps.getComputedStyle(element))}px`;
    const ghost = addToBody('editor-drag-ghost');
    ghost.innerHTML = deps.blockPreviewMarkupForType(type, { details });
    // Without the transition at first, or the ghost would glide in from off the screen.
    Object.assign(ghost.style, { width: size, height: size, transition: 'none' });
    float(ghost, pointer, FLOATING_SCALE);
    const started = { ghost, type, pointer };
    drag = started;
    firstFrame = deps.requestFrame(() => {
      // Comparing the record, not just testing for null, keeps a late frame of an earlier drag
      // from touching the next one.
      if (drag !== started) return;
      firstFrame = null;
      ghost.style.transition = '';
      // `update` writes the pointer into this same record, so the ghost goes to the latest
      // position and can snap even if the pointer hasn't moved since the start.
      update(started.pointer);
    });
  }

  const isDragging = (): boolean => drag !== null && !deps.isReadOnly();

  function onDragOver(event: DragEvent): void {
    if (!isDragging()) return;
    // The browser allows a drop only where `dragover` is cancelled; doing it for the whole
    // document makes every spot accept one while a block is dragged.
    event.preventDefault();
    if (event.dataTransfer) event.dataTransfer.dropEffect = 'move';
    update(event);
  }

  function onDrop(): void {
    // This runs in the capture phase, before the handlers of the cell itself, so by then
    // `blockIdx()` is already null.
    if (isDragging()) end();
  }

  return {
    useDragImage(event, type, details) {
      // The blank element is made once and serves later drags until `release`. `setDragImage` has
      // an effect only during `dragstart`, so this must be called from that event.
      blankImage ??= addToBody('editor-drag-blank');
      event.dataTransfer?.setDragImage(blankImage, 0, 0);
      start(event, type, details);
    },
    start,
    update,
    end,
    cellFromPoint: (x, y) => gridCellFromPoint(document, x, y),
    setActiveCell,
    bindListeners() {
      // Capturing lets the ghost follow even where an element below stops the event. Binding twice
      // adds nothing, as the functions are the same.
      document.addEventListener('dragover', onDragOver, true);
      document.addEventListener('drop', onDrop, true);
    },
    release() {
      // The capture flag must match the one used for binding, or the listener would stay.
      document.removeEventListener('dragover', onDragOver, true);
      document.removeEventListener('drop', onDrop, true);
      end();
      blankImage?.remove();
      blankImage = null;
    },
    blockIdx: () => drag?.type ?? null,
    activeCell: () => activeCell,
  };
}
