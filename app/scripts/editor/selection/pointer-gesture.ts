import { capturePointer, consume } from '../events';
import type { EditorGridInteractionPorts } from '../grid/interaction-ports';
import type { HeldSelection, SelectedBlocks } from './selected-blocks';

/** What tells one gesture from the other. */
export interface GesturePlan {
  /** How far the pointer travels before the press is no click any more. */
  thresholdPx: number;
  /** How long after the gesture a click is its echo. */
  suppressClickMs: number;
  activate?(): void;
  move(event: PointerEvent): void;
  /** The pointer is let go while active. What it answers runs once the gesture has ended. */
  drop?(event: PointerEvent): (() => void) | undefined;
  cleanUp?(): void;
}

/** Follows one pointer at a time over the whole page. */
export interface SelectionPointer {
  begin(press: PointerEvent, cell: HTMLElement, plan: GesturePlan): void;
  /** Ends the gesture and keeps its selection. */
  stop(): void;
  /** Ends the gesture and restores the selection held before it. Answers whether it was more than a press. */
  cancel(): boolean;
  phase(): 'idle' | 'active' | null;
  suppressClickUntil(): number;
  endedWith(click: MouseEvent): boolean;
}

interface Gesture {
  press: PointerEvent;
  cell: HTMLElement;
  plan: GesturePlan;
  before: HeldSelection;
  active: boolean;
}

export function createSelectionPointer(
  ports: EditorGridInteractionPorts,
  selected: SelectedBlocks,
): SelectionPointer {
  const { document } = ports;
  let gesture: Gesture | null = null;
  let suppressClickUntil = 0;
  let endedAt: number | undefined;

  const gestureOf = (event: PointerEvent) => (gesture?.press.pointerId === event.pointerId ? gesture : null);

  function stopSelectionPointer(restore: boolean, event?: Event): void {
    const ended = gesture;
    if (!ended) return;
    gesture = null;
    document.removeEventListener('pointermove', onMove, true);
    document.removeEventListener('pointerup', onUp, true);
    document.removeEventListener('pointercancel', onCancel, true);
    document.defaultView?.removeEventListener('blur', cancel);
    capturePointer(ended.cell, ended.press.pointerId, false);
    ended.plan.cleanUp?.();
    if (!ended.active) return;
    suppressClickUntil = ports.now() + ended.plan.suppressClickMs;
    endedAt = event?.timeStamp;
    selected.dropFrame();
    if (restore) selected.restore(ended.before);
    else selected.paint();
    if (event) consume(event);
  }

  const stop = () => stopSelectionPointer(false);
  function cancel(): boolean {
    const wasActive = gesture?.active ?? false;
    stopSelectionPointer(true);
    return wasActive;
  }

  function activateIfMoved(idle: Gesture, event: PointerEvent): void {
    const travelled = Math.hypot(event.clientX - idle.press.clientX, event.clientY - idle.press.clientY);
    if (ports.recentPopupIsOpen()) {
      stop();
    } else if (travelled >= idle.plan.thresholdPx) {
      idle.active = true;
      ports._editorCancelRecentPointerHold();
      ports._editorCloseRecentPopup();
      idle.plan.activate?.();
    }
  }

  function onMove(event: PointerEvent): void {
    const moved = gestureOf(event);
    if (!moved) return;
    if (!moved.active) activateIfMoved(moved, event);
    if (!moved.active) return;
    consume(event);
    moved.plan.move(event);
  }

  function onUp(event: PointerEvent): void {
    const lifted = gestureOf(event);
    if (!lifted) return;
    const outcome = lifted.active ? lifted.plan.drop?.(event) : undefined;
    stopSelectionPointer(false, event);
    outcome?.();
  }

  function onCancel(event: PointerEvent): void {
    if (gestureOf(event)) stopSelectionPointer(true, event);
  }

  return {
    stop,
    cancel,
    phase: () => gesture && (gesture.active ? 'active' : 'idle'),
    suppressClickUntil: () => suppressClickUntil,
    endedWith: (click) => click.timeStamp === endedAt,
    begin(press, cell, plan) {
      stop();
      gesture = { press, cell, plan, before: selected.held(), active: false };
      capturePointer(cell, press.pointerId);
      document.addEventListener('pointermove', onMove, true);
      document.addEventListener('pointerup', onUp, true);
      document.addEventListener('pointercancel', onCancel, true);
      document.defaultView?.addEventListener('blur', cancel);
    },
  };
}
