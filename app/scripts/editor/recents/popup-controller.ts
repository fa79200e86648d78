/*
 * Runs the popup that opens over a board cell: which control is selected, what it does to the
 * cell, and where the focus goes afterwards. The view draws the popup and supplies its controls,
 * while the input part turns keys and controller moves into calls to move, activate and close. The
 * open popup, the anchor, the opener and the selected index are shared by all of these. Opening
 * always closes the earlier popup first, and an accepted action closes the popup while a refused
 * one leaves it open.
 */
import { BOARD_ROWS } from '../../rules/board-tuning';
import { returnFocus } from '../../runtime/start-screen';
import { cellPosition } from '../document/records';
import {
  CELL_MARK,
  cellOwnerKey,
  cellPlace,
  editorGrid,
  GRID_CELL_SELECTOR,
  gridCellAt,
} from '../grid/cells';
import type { CellDetailSetters } from './cell-details';
import type { EditorRecentCellReplacement } from './cell-replacement';
import type { RecentChoice } from './history';
import { createPopupInput, type PopupInput, type PopupInputDeps } from './popup-input';
import { type PopupAction, type PopupControl, verticalNeighbour } from './popup-layout';
import type { EditorRecentPopupView, OpenRecentPopup } from './popup-view';

const REFUSED_MARK = 'refused';

export interface EditorRecentControllerDeps
  extends PopupInputDeps,
    Pick<CellDetailSetters, 'setClockInterval' | 'setBrickColor'> {
  readonly document: Document;
  visibleCols(): number;
  choices(): RecentChoice[];
  canOpen(cell: HTMLElement): boolean;
  beforeOpen(cell: HTMLElement): void;
  /** The keyboard's or the controller's cursor stands on this cell again. */
  showCursorPreview(cell: HTMLElement): void;
  replaceCell: EditorRecentCellReplacement['replace'];
  removeObject(row: number, col: number): unknown;
  removeBlock(row: number, col: number): void;
  removeSelection(cell: HTMLElement): boolean;
}

export interface RecentPopupOptions {
  /**
   * Only 'pointer' makes a difference here: the focus then stays where it was.
   */
  source?: 'pointer' | 'gamepad';
}

export interface EditorRecentPopupController extends Omit<PopupInput, 'reset'> {
  /** Null while it is closed. */
  popup(): HTMLElement | null;
  /** The cell that it opens over; kept after a close. */
  anchorCell(): HTMLElement | null;
  setAnchor(cell: HTMLElement | null): void;
  /** The index wraps around. */
  setSelected(index: number, options?: { focus?: boolean }): void;
  moveSelection(dx: number, dy: number, options?: { focus?: boolean }): void;
  /** Shakes the control. */
  reject(control: HTMLElement | undefined): void;
  activate(): void;
  position(): void;
  close(): void;
  open(cell: HTMLElement, options?: RecentPopupOptions): boolean;
  /** Where a controller's cursor goes when it has no better place. */
  gamepadTargetCell(): HTMLElement | null;
  release(): void;
}

/**
 * Moves by one whatever the size of the direction, and stops at the ends: at 3 with a maximum of
 * 3, a step up does nothing.
 */
function stepSlider({ element }: PopupControl, direction: number): void {
  const slider = element as HTMLInputElement;
  const next = Number(slider.value) + Math.sign(direction);
  if (next < Number(slider.min) || next > Number(slider.max)) return;
  slider.value = String(next);
  // Setting a value from code fires no events, so the slider's listeners would miss the step
  // without these two.
  for (const type of ['input', 'change']) slider.dispatchEvent(new Event(type, { bubbles: true }));
}

function reject(control: HTMLElement | undefined): void {
  control?.classList.remove(REFUSED_MARK);
  // Measuring in between starts the animation anew.
  control?.getBoundingClientRect();
  control?.classList.add(REFUSED_MARK);
}

export function createEditorRecentPopupController(
  deps: EditorRecentControllerDeps & { view: EditorRecentPopupView },
): EditorRecentPopupController {
  const { view } = deps;
  let shown: OpenRecentPopup | null = null;
  let anchor: HTMLElement | null = null;
  /** Where the player stood when it opened: beside the anchor, if a black hole covers both. */
  let opener: HTMLElement | null = null;
  let selected = 0;

  function setSelected(index: number, { focus = false } = {}): void {
    if (!shown) return;
    const count = shown.controls.length;
    // The remainder of a negative number is negative in JavaScript, hence the second round: with 5
    // controls, -1 gives -1, then 4, which is the last one.
    selected = ((index % count) + count) % count;
    shown.controls.forEach(({ element, action }, at) => {
      element.classList.toggle('selected', at === selected);
      // Only the selected control can be reached with Tab; the arrows move between them.
      element.tabIndex = at === selected ? 0 : -1;
      // The size control is a slider, which has no selected state for assistive technology.
      if (action.kind !== 'size') element.setAttribute('aria-selected', String(at === selected));
    });
    if (focus) shown.controls[selected]?.element.focus({ preventScroll: true });
  }

  function moveSelection(dx: number, dy: number, options?: { focus?: boolean }): void {
    const control = shown?.controls[selected];
    if (!shown || !control) return;
    // A vertical move wins if both directions are given.
    if (dy !== 0) {
      const kinds = shown.controls.map(({ action }) => action.kind);
      // With no neighbour that way the selection stays, but the control still takes the focus if
      // that was asked for.
      setSelected(verticalNeighbour(kinds, selected, dy) ?? selected, options);
    } else if (control.action.kind === 'size') {
      stepSlider(control, dx);
    } else {
      setSelected(selected + Math.sign(dx), options);
    }
  }

  /** Answers whether it was accepted. */
  function perform(action: Exclude<PopupAction, { kind: 'size' }>, cell: HTMLElement): boolean {
    if (action.kind === 'block') return deps.replaceCell(cell, action.choice.blockIdx, action.choice.details);
    if (action.kind === 'clock') return deps.setClockInterval(cell, action.interval);
    if (action.kind === 'color') return deps.setBrickColor(cell, action.color);
    if (action.target === 'selection') return deps.removeSelection(cell);
    const { r, c } = cellPlace(cell);
    // Both removals count as accepted whatever they return; only removing a selection by name can
    // be refused.
    if (action.target === 'object') deps.removeObject(r, c);
    // A block that is selected alone takes its selection along.
    else if (!deps.removeSelection(cell)) deps.removeBlock(r, c);
    return true;
  }

  function activate(): void {
    const control = shown?.controls[selected];
    // A slider acts through its own events, so there is nothing to confirm.
    if (!control || !anchor || control.action.kind === 'size') return;
    // A disabled control can still be selected, and answers by shaking; its action isn't tried.
    if (!control.element.hasAttribute('aria-disabled') && perform(control.action, anchor)) close();
    else reject(control.element);
  }

  function position(): void {
    if (shown && anchor) view.position(shown.popup, anchor);
  }

  function close(): void {
    const closed = shown;
    // Read before the overlay goes, because removing the focused element takes the focus off it.
    const hadFocus = closed?.popup.contains(deps.document.activeElement);
    if (closed && anchor) view.restore(anchor);
    closed?.overlay.remove();
    shown = null;
    selected = 0;
    // Also reached when nothing is open; the selection and the input are then simply reset.
    resetInput();
    if (hadFocus) returnFocus(opener);
    if (closed && opener?.classList.contains(CELL_MARK.cursor)) deps.showCursorPreview(opener);
  }

  // close uses resetInput, which has no value until this line is done, so createPopupInput must
  // not call close while it is being set up.
  const { reset: resetInput, ...input } = createPopupInput(deps, {
    isOpen: () => shown !== null,
    close,
    activate,
    move: (dx, dy) => moveSelection(dx, dy, { focus: true }),
    step: (by) => setSelected(selected + by, { focus: true }),
    // -1 wraps to the last control, so the view has to put the remove control at the end of its
    // list.
    selectRemove: () => setSelected(-1, { focus: true }),
  });

  return {
    ...input,
    setSelected,
    moveSelection,
    reject,
    activate,
    position,
    close,
    popup: () => shown?.popup ?? null,
    anchorCell: () => anchor,

    setAnchor(cell) {
      anchor = cell;
    },

    open(cell, { source } = {}) {
      const { row, col } = cellPosition(cellOwnerKey(cell));
      // A cell covered by a larger block leads to the cell that owns the block, and the popup
      // anchors there. The cell itself serves if the owner isn't in the grid.
      const block = gridCellAt(editorGrid(deps.document), row, col) ?? cell;
      // A refusal leaves a popup that is already open as it was.
      if (!deps.canOpen(block)) return false;
      const choices = deps.choices();
      // Has to come before the new opener and anchor are set, because it restores the old ones.
      close();
      deps.beforeOpen(cell);
      opener = cell;
      anchor = block;
      shown = view.open(block, choices);
      // The view may give null; this call and the next then do nothing, and the answer is false.
      setSelected(shown?.firstEnabled ?? 0, { focus: source !== 'pointer' });
      position();
      return shown !== null;
    },

    gamepadTargetCell() {
      const grid = editorGrid(deps.document);
      // The mark is joined to the selector without a space, so it must be on the cell itself and
      // not on something inside it.
      const marked = (mark: string) => grid?.querySelector<HTMLElement>(GRID_CELL_SELECTOR + mark);
      return (
        [marked(`.${CELL_MARK.cursor}`), marked(':hover'), anchor].find(
          (cell) => cell?.isConnected && !cell.classList.contains(CELL_MARK.locked),
        ) ?? gridCellAt(grid, BOARD_ROWS - 1, Math.floor(deps.visibleCols() / 2))
      );
    },

    release() {
      // First, because closing still needs the anchor and the opener.
      close();
      anchor = null;
      opener = null;
    },
  };
}
