/*
 * Builds a complete editor document for tests: session, boards and history around one plain
 * `screen` object that stands for the user interface. The controllers read the screen through
 * functions, so a test changes mode, scope or selection by assigning to it. Drawing and overlays
 * are replaced by functions that do nothing or answer false.
 */
import { createEditorBoardDocumentController } from './board-document';
import { createEditorBoardHistory } from './history';
import { createEditorBoardHistoryRuntime, createEditorBoardHistoryRuntimePorts } from './history-runtime';
import { levelsOf } from './records';
import { createEditorDocumentSession } from './session';
import type { EditorId, EditorWorld, EditScope, MissionReader } from './types';

export const nothing = () => {};
const never = () => false;

/**
 * Only a missing co-op list falls back to the single missions. An empty one counts as given.
 */
export const missionArray: MissionReader = (level, mode) =>
  (mode === 'coop' ? level.coopMissions : undefined) ?? level.missions ?? [];

/**
 * A function and not a constant, because tests change the world they open.
 */
export const smallWorld = (): EditorWorld => ({
  worldId: 'w',
  name: { en: 'Garden' },
  levels: ['a', 'b', 'c'].map((id) => ({ id, cols: 8, missions: [], coopMissions: [] })),
  cells: { a: { '13,0': 'circle' } },
});

/** A session with its boards and history, wired as on the level screen, with this world open. */
export function openDocument(world = smallWorld()) {
  const screen = {
    campaign: false,
    scope: 'single' as EditScope,
    secret: false,
    readOnly: false,
    levelId: 'a' as EditorId | null,
  };
  const session = createEditorDocumentSession();
  const shared = {
    documentSession: session,
    campaignMode: () => screen.campaign,
    currentLevelKey: () => screen.levelId,
    isSecretMode: () => screen.secret,
    isReadOnly: () => screen.readOnly,
  };
  const boards = createEditorBoardDocumentController({
    ...shared,
    editScope: () => screen.scope,
    missionArray,
  });
  const runtime = createEditorBoardHistoryRuntime({
    ...shared,
    // `history` is declared further down, which works because this is first called when a snapshot
    // is taken. The written return type keeps the two declarations from depending on each other's
    // inferred types.
    isRestoring: (): boolean => history.isRestoring(),
    flushPanel: nothing,
    recomputeObstacleGravity: boards.recomputeObstacleGravity,
    setCurrentLevel: (selection) => Object.assign(screen, { levelId: selection?.levelId ?? null }),
    setSecretMode: (secret) => Object.assign(screen, { secret }),
  });
  // `document` is the global one, so tests that use this need a DOM environment.
  const history = createEditorBoardHistory(
    createEditorBoardHistoryRuntimePorts({
      runtime,
      document,
      state: {
        ...shared,
        isPlayMode: never,
        isRunning: never,
        isPaused: never,
        isLevelCompleteWaiting: never,
        isTypingTarget: never,
        hasBlockingOverlayOpen: never,
        tutorialIsOpen: never,
        recentPopupIsOpen: never,
      },
      actions: {
        renderWorldTitle: nothing,
        renderLevels: nothing,
        renderGrid: nothing,
        renderConfig: nothing,
        refreshPotionTile: nothing,
        updateActionButtons: nothing,
        refreshSliderWarnings: nothing,
        refreshSpecialPercents: nothing,
        refreshToolbar: nothing,
      },
    }),
  );
  // The order matters: the loaded world becomes the saved state, and the history then starts from
  // it with no steps.
  session.load(world, 'w');
  session.markSaved();
  history.reset();

  // One edit as a single step. The checkpoint already holds the state before it, so `markDirty`
  // adds no second one.
  function place(position: string, id: string | null): void {
    history.push();
    boards.writeCell(screen.levelId, position, id);
    history.markDirty();
  }

  const levels = () => levelsOf(session.currentWorld);
  return { screen, session, boards, runtime, history, place, levels };
}
