import { isLevelScreenShown } from '../../runtime/start-screen';
import { sameEditorDesign } from './records';
import type { EditorDesign, EditorSnapshot } from './types';
import { withWorldMetadata } from './world-metadata';

const UNDO_LIMIT = 80;

export interface EditorBoardHistoryPorts {
  captureSnapshot(options?: { flushPanel?: boolean }): EditorSnapshot;
  applySnapshot(snapshot: EditorSnapshot): void;
  savedSnapshot(): EditorDesign;
  isReadOnly(): boolean;
  /** Draws the restored design. */
  afterRestore(): void;
  setDirty(dirty: boolean): void;
  refreshDirtyUi(): void;
  refreshSpecialPercents(): void;
  refreshToolbar(): void;
  document: Pick<Document, 'getElementById'>;
  isPlayMode(): boolean;
  isRunning(): boolean;
  isPaused(): boolean;
  isLevelCompleteWaiting(): boolean;
  isTypingTarget(target: EventTarget | null): boolean;
  hasBlockingOverlayOpen(): boolean;
  tutorialIsOpen(): boolean;
  recentPopupIsOpen(): boolean;
}

/** Undo and redo over whole designs. It also decides whether the world counts as changed. */
export interface EditorBoardHistory {
  /** Starts anew from the open world. */
  reset(): void;
  /** A checkpoint before an operation; recorded even while read-only. */
  push(): void;
  /** All changes until `endGroup` become one step. */
  beginGroup(): void;
  endGroup(): void;
  /** To be called after every change. */
  markDirty(): void;
  recomputeDirty(): void;
  undo(): void;
  redo(): void;
  /** Answers whether it took the key. */
  handleShortcut(event: KeyboardEvent): boolean;
  canUndo(): boolean;
  canRedo(): boolean;
  isRestoring(): boolean;
  sameDesign: typeof sameEditorDesign;
  /** Gives every step the saved settings of the world, so that no undo brings back the old ones. */
  syncSavedWorldMetadata(): void;
  /** Notes where the designer stands, without a step. */
  setNavigation(navigation: Partial<Pick<EditorSnapshot, 'levelId' | 'secretMode'>>): void;
  /** Takes the live design as it is, without a step. */
  syncCurrentSnapshot(options?: { clearPrePush?: boolean }): void;
  release(): void;
}

function shortcutOf(event: KeyboardEvent): 'undo' | 'redo' | null {
  if (!event.ctrlKey || event.altKey || event.metaKey) return null;
  const key = event.key.toLowerCase();
  if (key === 'z') return event.shiftKey ? 'redo' : 'undo';
  return key === 'y' && !event.shiftKey ? 'redo' : null;
}

/** It keeps the focus after a drag, and has no undo of its own as a text field has. */
const isSlider = (target: EventTarget | null): boolean =>
  (target as Partial<HTMLInputElement> | null)?.type === 'range';

function acceptsShortcut(ports: EditorBoardHistoryPorts, event: KeyboardEvent): boolean {
  const playing =
    ports.isPlayMode() || ports.isRunning() || ports.isPaused() || ports.isLevelCompleteWaiting();
  const covered =
    ports.tutorialIsOpen() ||
    ports.recentPopupIsOpen() ||
    ports.hasBlockingOverlayOpen() ||
    ports.document.getElementById('editor-json-import-dialog')?.classList.contains('open');
  return (
    isLevelScreenShown(ports.document) &&
    !playing &&
    !covered &&
    !ports.isReadOnly() &&
    (isSlider(event.target) || !ports.isTypingTarget(event.target))
  );
}

export function createEditorBoardHistory(ports: EditorBoardHistoryPorts): EditorBoardHistory {
  const undoStack: EditorSnapshot[] = [];
  const redoStack: EditorSnapshot[] = [];
  let current: EditorSnapshot | null = null;
  let restoring = false;
  /** The undo stack already holds the state before the next change. */
  let prePushed = false;
  let groupActive = false;

  const captureWithPanel = () => ports.captureSnapshot({ flushPanel: true });

  function record(snapshot: EditorSnapshot): void {
    if (!sameEditorDesign(undoStack.at(-1), snapshot)) undoStack.push(snapshot);
    if (undoStack.length > UNDO_LIMIT) undoStack.shift();
    redoStack.length = 0;
  }

  function push(): void {
    if (restoring) return;
    const snapshot = captureWithPanel();
    if (!snapshot.world) return;
    record(snapshot);
    current = snapshot;
    prePushed = true;
    ports.refreshToolbar();
  }

  function recomputeDirty(): void {
    ports.setDirty(!sameEditorDesign(ports.captureSnapshot(), ports.savedSnapshot()));
    ports.refreshDirtyUi();
  }

  function follow(snapshot: EditorSnapshot): void {
    if (restoring || sameEditorDesign(snapshot, current)) return;
    if (!prePushed && current?.world) record(current);
    prePushed = groupActive;
    current = snapshot;
  }

  function markDirty(): void {
    if (ports.isReadOnly()) return;
    const snapshot = captureWithPanel();
    follow(snapshot);
    ports.setDirty(!sameEditorDesign(snapshot, ports.savedSnapshot()));
    ports.refreshSpecialPercents();
    ports.refreshDirtyUi();
    ports.refreshToolbar();
  }

  function restore(snapshot: EditorSnapshot | undefined): void {
    if (!snapshot?.world) return;
    restoring = true;
    try {
      ports.applySnapshot(snapshot);
    } finally {
      restoring = false;
    }
    prePushed = false;
    current = ports.captureSnapshot();
    ports.afterRestore();
    recomputeDirty();
    ports.refreshToolbar();
  }

  function travel(from: EditorSnapshot[], to: EditorSnapshot[]): void {
    if (ports.isReadOnly() || from.length === 0) return;
    to.push(captureWithPanel());
    restore(from.pop());
  }

  function release(): void {
    undoStack.length = 0;
    redoStack.length = 0;
    current = null;
    restoring = false;
    prePushed = false;
    groupActive = false;
  }

  const history: EditorBoardHistory = {
    reset() {
      release();
      current = ports.captureSnapshot();
      ports.refreshToolbar();
    },
    push,
    beginGroup() {
      if (ports.isReadOnly() || restoring || groupActive) return;
      // A slider that is only touched is no step, and leaves what can be redone.
      current = captureWithPanel();
      groupActive = true;
    },
    endGroup() {
      if (!groupActive) return;
      follow(captureWithPanel());
      groupActive = false;
      prePushed = false;
      recomputeDirty();
      ports.refreshToolbar();
    },
    markDirty,
    recomputeDirty,
    undo: () => travel(undoStack, redoStack),
    redo: () => travel(redoStack, undoStack),
    handleShortcut(event) {
      const action = shortcutOf(event);
      if (!action || groupActive || !acceptsShortcut(ports, event)) return false;
      event.preventDefault();
      event.stopPropagation();
      history[action]();
      return true;
    },
    canUndo: () => undoStack.length > 0,
    canRedo: () => redoStack.length > 0,
    isRestoring: () => restoring,
    sameDesign: sameEditorDesign,
    syncSavedWorldMetadata() {
      const saved = ports.savedSnapshot().world;
      if (!saved) return;
      for (const snapshot of [...undoStack, ...redoStack, current]) {
        if (snapshot?.world) snapshot.world = withWorldMetadata(snapshot.world, saved);
      }
    },
    setNavigation({ levelId, secretMode }) {
      // A new record: after a checkpoint the old one stands on the undo stack too.
      current &&= {
        ...current,
        levelId: levelId === undefined ? current.levelId : levelId,
        secretMode: secretMode ?? current.secretMode,
      };
    },
    syncCurrentSnapshot({ clearPrePush = false } = {}) {
      current = ports.captureSnapshot();
      if (clearPrePush) prePushed = false;
    },
    release,
  };
  return history;
}
