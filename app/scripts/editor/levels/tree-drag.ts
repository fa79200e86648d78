/*
 * Turns a press on a row's handle into a new place for its level in the current world. The press
 * installs document-wide listeners; the row is lifted once the pointer has travelled far enough,
 * and from then on moves shift the copy, the gap and the edge scroll. Release, cancel, loss of
 * window focus and destroy() all end in the same finish step, which commits on release alone. The
 * stored cancel function doubles as the mark that a drag is running, so a second press cannot
 * start another.
 */
import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import { findLevel, levelsOf } from '../document/records';
import type { EditorId, EditorLevel, EditorLevelSelection, EditorWorld } from '../document/types';
import { consume } from '../events';
import { createEdgeScroll, type EdgeScrollDeps } from './edge-scroll';
import { type LiftedRow, type LiftedRowDeps, liftRow } from './lifted-row';
import { levelList } from './rows';

const ACTIVATION_DISTANCE_PX = 6;
const REORDERING = 'editor-tree-reordering';

export interface EditorTreeDragPorts extends LiftedRowDeps, EdgeScrollDeps {
  window: Window;
  isReadOnly(): boolean;
  getCurrentWorld(): EditorWorld | null;
  getCurrentLevel(): EditorLevelSelection | null;
  renumberLevels(): void;
  markDirty(): void;
  renderLevels(): void;
  renderGrid(): void;
  renderConfigPanel(level: EditorLevel | null): void;
}

/** Orders the levels by dragging a row of the list at its handle. */
export interface EditorTreeDrag {
  start(event: PointerEvent, worldId: EditorId | null, level: EditorLevel, row: HTMLElement): void;
  /** Ends a drag without moving the level. Answers whether there was one. */
  destroy(): boolean;
}

export function createEditorTreeDrag(ports: EditorTreeDragPorts): EditorTreeDrag {
  const { document, window } = ports;
  let cancelDrag: (() => void) | null = null;

  /** Answers whether the world could be changed. */
  function moveLevel(levelId: EditorId, position: number): boolean {
    const levels = levelsOf(ports.getCurrentWorld());
    const sourceIndex = levels.findIndex(({ id }) => sameEditorLevelId(id, levelId));
    if (ports.isReadOnly() || position < 0 || sourceIndex < 0) return false;
    // A position past the end means the last place, because the level itself is among those
    // counted.
    const target = Math.min(position, levels.length - 1);
    // The inner splice runs first, so the target counts in the list without the level. Moving A to
    // 2 in A B C D leaves B C D and then gives B C A D.
    levels.splice(target, 0, ...levels.splice(sourceIndex, 1));
    ports.renumberLevels();
    if (target !== sourceIndex) ports.markDirty();
    // A drop on the old place also answers true, but does not mark the world as changed.
    return true;
  }

  function follow(press: PointerEvent, list: HTMLElement, row: HTMLElement, levelId: EditorId): () => void {
    let lifted: LiftedRow | null = null;
    // The scroll helper is made before anything is lifted, so its callback looks the lifted row up
    // at call time and does nothing until there is one.
    const scroll = createEdgeScroll(ports, list, (y) => lifted?.moveGap(y));

    function onMove(event: PointerEvent): void {
      if (event.pointerId !== press.pointerId) return;
      consume(event);
      if (!lifted) {
        const distance = Math.hypot(event.clientX - press.clientX, event.clientY - press.clientY);
        // Below the threshold the press still counts as a click. A row that was rebuilt since the
        // press is no longer in the page and is not lifted.
        if (distance < ACTIVATION_DISTANCE_PX || !row.isConnected) return;
        lifted = liftRow(ports, list, row, press);
        document.documentElement.classList.add(REORDERING);
      }
      lifted.moveCopy(event.clientX, event.clientY);
      lifted.moveGap(event.clientY);
      scroll.follow(event.clientY);
    }

    function onEnd(event: PointerEvent): void {
      if (event.pointerId !== press.pointerId) return;
      const dropped = event.type === 'pointerup';
      if (dropped && lifted) consume(event);
      finish(dropped);
    }

    function finish(commit: boolean): void {
      document.removeEventListener('pointermove', onMove, true);
      document.removeEventListener('pointerup', onEnd, true);
      document.removeEventListener('pointercancel', onEnd, true);
      window.removeEventListener('blur', cancel);
      document.documentElement.classList.remove(REORDERING);
      scroll.stop();
      cancelDrag = null;
      if (!lifted) return;

      // The position has to be read before the lifted row is removed and the list is rendered
      // again.
      const moved = commit && moveLevel(levelId, lifted.position());
      lifted.remove();
      ports.renderLevels();
      if (!moved) return;
      ports.renderGrid();
      ports.renderConfigPanel(findLevel(ports.getCurrentWorld(), ports.getCurrentLevel()?.levelId));
    }

    const cancel = () => finish(false);
    // Passive listeners cannot cancel an event's default action, so the option is set to false
    // explicitly for moves.
    document.addEventListener('pointermove', onMove, { capture: true, passive: false });
    document.addEventListener('pointerup', onEnd, true);
    document.addEventListener('pointercancel', onEnd, true);
    window.addEventListener('blur', cancel);
    return cancel;
  }

  return {
    start(event, _worldId, level, row) {
      if (ports.isReadOnly() || event.button !== 0 || event.isPrimary === false || cancelDrag) return;
      consume(event);
      const list = levelList(document);
      if (list) cancelDrag = follow(event, list, row, level.id);
    },
    destroy() {
      const wasDragged = cancelDrag !== null;
      cancelDrag?.();
      return wasDragged;
    },
  };
}
