/*
 * Plans how selected blocks are dragged: a ghost of copies follows the pointer and snaps to cells
 * where the board would take them. Boxes, start point and level are recorded when the plan is
 * made. The pointer follower then calls `activate` past the threshold, `move` while the pointer
 * travels, `drop` on letting go and `cleanUp` at the end. The board isn't changed here; `drop`
 * hands back the action that does it.
 */
import { editorCellType } from '../../rules/authored-cell-rules';
import { cellPosition } from '../document/records';
import { blackHolePreviewIn } from '../grid/black-hole-preview';
import { CELL_MARK, cellKey, cellPlace, editorGrid, gridCellAt } from '../grid/cells';
import type { EditorGridInteractionPorts } from '../grid/interaction-ports';
import type { EditorGridSelectionOperations } from '../grid/selection-contract';
import type { GesturePlan } from './pointer-gesture';

const DRAG_THRESHOLD_PX = 10;
const DRAG_SUPPRESS_CLICK_MS = 650;
/** On the page's root: touches don't scroll meanwhile. */
const DRAG_FLAG = 'editor-pointer-drag-active';

export interface SelectionDragStart {
  press: PointerEvent;
  cell: HTMLElement;
  positions: readonly string[];
}

/** Carries the selected blocks to another place, or off the board. */
export function planSelectionDrag(
  ports: EditorGridInteractionPorts,
  selection: Pick<EditorGridSelectionOperations, 'moveSelection' | 'deleteSelection'>,
  { press, cell, positions }: SelectionDragStart,
): GesturePlan {
  const { document } = ports;
  const boxOf = (element: HTMLElement) => ports.rectToBodyRect(element.getBoundingClientRect());
  const cellUnder = (event: PointerEvent) => ports._editorCellFromPoint(event.clientX, event.clientY);

  // A press on a black hole's art may land over another cell of its square.
  const grabbed = cellUnder(press) ?? cell;
  // Steps are counted from the cell under the pointer, so a black hole held by its edge moves by
  // as many cells as the pointer does.
  const anchor = cellPlace(grabbed);
  const [pressedBox, grabbedBox] = [boxOf(cell), boxOf(grabbed)];
  const start = ports.clientToBodyPoint(press.clientX, press.clientY);
  const levelKey = ports._editorCurrentLevelKey();
  // A position without a cell in the grid yields an empty list, which `flatMap` drops.
  const sources = positions
    .map(cellPosition)
    .flatMap(({ row, col }) => gridCellAt(editorGrid(document), row, col) ?? []);
  const ghost = document.createElement('div');
  const copies = new Map<HTMLElement, HTMLElement>();

  const onSameLevel = () => ports._editorCurrentLevelKey() === levelKey;

  // Placed relative to the pressed cell, since the ghost itself is moved to that cell's box. With
  // cells 40 px wide, the right-hand neighbour gets a left of 40px.
  function copyOf(source: HTMLElement): HTMLElement {
    const { left, top, right, bottom } = boxOf(source);
    const copy = document.createElement('div');
    copy.className = 'editor-selection-ghost-cell';
    Object.assign(copy.style, {
      left: `${left - pressedBox.left}px`,
      top: `${top - pressedBox.top}px`,
      width: `${right - left}px`,
      height: `${bottom - top}px`,
    });
    copy.append(...[...source.childNodes].map((node) => node.cloneNode(true)));
    // A black hole's art is cut to the board's outline only while it lies there.
    blackHolePreviewIn(copy)?.style.removeProperty('clip-path');
    return copy;
  }

  function stepTo(target: HTMLElement): { dr: number; dc: number } {
    const { r, c } = cellPlace(target);
    return { dr: r - anchor.r, dc: c - anchor.c };
  }

  function accepts(target: HTMLElement): boolean {
    const { dr, dc } = stepTo(target);
    if (!onSameLevel()) return false;
    // No step at all is accepted without asking the board.
    return (dr === 0 && dc === 0) || ports._editorMoveBoardSelection(positions, dr, dc, { preview: true });
  }

  function move(event: PointerEvent): void {
    const target = cellUnder(event);
    const landing = target && accepts(target) ? boxOf(target) : null;
    const pointer = ports.clientToBodyPoint(event.clientX, event.clientY);
    // On an accepted cell the ghost moves by whole cells: from a box at 100 to one at 220 gives
    // 120, wherever in the cell the pointer is. Otherwise it follows the pointer freely.
    const dx = landing ? landing.left - grabbedBox.left : pointer.x - start.x;
    const dy = landing ? landing.top - grabbedBox.top : pointer.y - start.y;
    ghost.classList.toggle('invalid', !landing);
    ghost.style.transform = `translate3d(${pressedBox.left + dx}px, ${pressedBox.top + dy}px, 0)`;
  }

  // Has to run before the deletion, because the block types are read from the board.
  function shatter(): void {
    const cells = ports._editorBoardCells(levelKey);
    for (const [source, copy] of copies) {
      ports._editorBreakCellVisual(copy, editorCellType(cells[cellKey(source)]));
    }
  }

  return {
    thresholdPx: DRAG_THRESHOLD_PX,
    suppressClickMs: DRAG_SUPPRESS_CLICK_MS,
    move,

    activate() {
      ports._editorClearHoverPreview(cell);
      // The copies are all taken before the first source gets its dragging mark, so they are
      // measured and cloned in their unmarked state.
      for (const source of sources) copies.set(source, copyOf(source));
      for (const source of sources) source.classList.add(CELL_MARK.dragging);
      ghost.className = 'editor-selection-ghost';
      // The ghost lies outside the stage, and a black hole's art is measured in cells.
      ghost.style.setProperty('--ed-cs', `${pressedBox.right - pressedBox.left}px`);
      ghost.append(...copies.values());
      document.body.append(ghost);
      document.documentElement.classList.add(DRAG_FLAG);
    },

    drop(event) {
      if (!onSameLevel()) return;
      const target = cellUnder(event);
      if (target) {
        const { dr, dc } = stepTo(target);
        // Returned instead of called, so that the gesture has ended and the ghost is gone before
        // the board changes.
        return dr === 0 && dc === 0 ? undefined : () => selection.moveSelection(dr, dc);
      }
      if (ports._editorIsReadOnly()) return;
      // Brings the ghost to the point of release first, so the copies break where the player let
      // go.
      move(event);
      shatter();
      return () => selection.deleteSelection();
    },

    cleanUp() {
      // Also runs for a press that never became a drag; the ghost was not attached then, and there
      // is nothing to undo.
      if (!ghost.isConnected) return;
      ghost.remove();
      for (const source of sources) source.classList.remove(CELL_MARK.dragging);
      document.documentElement.classList.remove(DRAG_FLAG);
    },
  };
}
