/*
 * Connects the undo history with the document session and the screen. A snapshot joins the
 * session's design with the selected level and the secret mode, and applying it puts the design
 * back first and the place in it afterwards. The ports built here give the history these two
 * operations, the checks it needs before taking a key, and the drawing to be done after a restore
 * or a change.
 */
import type { EditorBoardHistoryPorts } from './history';
import { findLevel, levelsOf } from './records';
import type { EditorDocumentSession } from './session';
import type { EditorId, EditorLevelSelection, EditorSnapshot } from './types';

export interface EditorBoardHistoryRuntimeDeps {
  documentSession: Pick<EditorDocumentSession, 'currentWorld' | 'currentWorldId' | 'capture' | 'restore'>;
  isRestoring(): boolean;
  isReadOnly(): boolean;
  campaignMode(): boolean;
  /** Reads the configuration panel into the level. */
  flushPanel(): void;
  recomputeObstacleGravity(): void;
  currentLevelKey(): EditorId | null;
  setCurrentLevel(selection: EditorLevelSelection | null): void;
  isSecretMode(): boolean;
  setSecretMode(active: boolean): void;
}

/** Takes and applies snapshots of the design together with the designer's place in it. */
export interface EditorBoardHistoryRuntime {
  /**
   * Without `flushPanel`, input still waiting in the panel is not part of the snapshot.
   */
  capture(options?: { flushPanel?: boolean }): EditorSnapshot;
  apply(snapshot: EditorSnapshot): void;
}

/** The level to stand on in a design that may no longer hold the wanted one. */
export function selectionOrFirst(
  { currentWorld, currentWorldId }: Pick<EditorDocumentSession, 'currentWorld' | 'currentWorldId'>,
  levelId: EditorId | null,
): EditorLevelSelection | null {
  // If the wanted level is gone, the first one takes its place. A world without levels gives null.
  const level = findLevel(currentWorld, levelId) ?? levelsOf(currentWorld)[0];
  return level ? { worldId: currentWorldId, levelId: level.id } : null;
}

export function createEditorBoardHistoryRuntime(
  deps: EditorBoardHistoryRuntimeDeps,
): EditorBoardHistoryRuntime {
  return {
    capture({ flushPanel = false } = {}) {
      // During a restore the panel may still show the level from before. Reading it then would
      // write old values into the restored design.
      if (!deps.isRestoring()) {
        // A read-only world is still captured, but the panel is not read into it.
        if (flushPanel && !deps.isReadOnly()) deps.flushPanel();
        deps.recomputeObstacleGravity();
      }
      return {
        ...deps.documentSession.capture(),
        levelId: deps.currentLevelKey(),
        secretMode: deps.isSecretMode(),
      };
    },
    apply(snapshot) {
      const session = deps.documentSession;
      // This must come first, because the level is looked up in the restored world.
      session.restore(snapshot);
      // A snapshot taken in secret mode opens the normal board when campaign mode is off by now.
      deps.setSecretMode(deps.campaignMode() && snapshot.secretMode);
      deps.setCurrentLevel(selectionOrFirst(session, snapshot.levelId));
    },
  };
}

export interface EditorBoardHistoryWiring {
  runtime: EditorBoardHistoryRuntime;
  document: EditorBoardHistoryPorts['document'];
  state: {
    documentSession: Pick<EditorDocumentSession, 'dirty' | 'baselineDoubted' | 'savedSnapshot'>;
  } & Pick<
    EditorBoardHistoryPorts,
    | 'isReadOnly'
    | 'isPlayMode'
    | 'isRunning'
    | 'isPaused'
    | 'isLevelCompleteWaiting'
    | 'isTypingTarget'
    | 'hasBlockingOverlayOpen'
    | 'tutorialIsOpen'
    | 'recentPopupIsOpen'
  >;
  actions: {
    /** An import changes it together with the levels. */
    renderWorldTitle(): void;
    renderLevels(): void;
    renderGrid(): void;
    /** For the selected level. */
    renderConfig(): void;
    refreshPotionTile(): void;
    updateActionButtons(): void;
    refreshSliderWarnings(): void;
    refreshSpecialPercents(): void;
    refreshToolbar(): void;
  };
}

/**
 * Passes most of the state through unchanged and adds what needs the runtime, the session or
 * several drawing actions at once.
 */
export function createEditorBoardHistoryRuntimePorts({
  runtime,
  document,
  state,
  actions,
}: EditorBoardHistoryWiring): EditorBoardHistoryPorts {
  return {
    ...state,
    document,
    captureSnapshot: runtime.capture,
    applySnapshot: runtime.apply,
    savedSnapshot: () => state.documentSession.savedSnapshot(),
    setDirty(dirty) {
      // While the baseline is in doubt the world stays dirty, even when the design equals the
      // saved one.
      state.documentSession.dirty = dirty || state.documentSession.baselineDoubted;
    },
    // Draws everything that a restore can change, including the title and the configuration of the
    // level then selected.
    afterRestore() {
      actions.renderWorldTitle();
      actions.renderLevels();
      actions.renderGrid();
      actions.renderConfig();
      actions.refreshPotionTile();
    },
    refreshDirtyUi() {
      actions.updateActionButtons();
      actions.refreshSliderWarnings();
    },
    refreshSpecialPercents: () => actions.refreshSpecialPercents(),
    refreshToolbar: () => actions.refreshToolbar(),
  };
}
