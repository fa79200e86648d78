import type { RunMode } from '../../game/engine/types';
import type { GameplayLauncher } from '../../game/stage/gameplay-launcher';
import { isGameShown } from '../../runtime/start-screen';
import type { InterruptedGameSnapshot } from './snapshot';

export interface InterruptedGameRestorerDeps {
  document: Pick<Document, 'getElementById'>;
  mode: Pick<RunMode, 'versus' | 'demo' | 'running' | 'paused'>;
  /** The player counts as playing, also between two levels. */
  socialGameplayActive(): boolean;
  campaignSession: { worldMode: string; practiceReturnContext: unknown };
  editorMode: { playtest: boolean; playContext: unknown };
  launchGameplay: GameplayLauncher['launch'];
  activeSnapshot(): InterruptedGameSnapshot | null;
  restoreCheckpoint(snapshot: InterruptedGameSnapshot): void;
  clearPausedGame(): void;
}

export interface InterruptedGameRestorer {
  /** A solo game is on screen. */
  canCapture(): boolean;
  /** Launches the snapshot's level and puts the snapshot onto it. Fails when either fails. */
  restore(snapshot: InterruptedGameSnapshot, onStarted: () => void): Promise<unknown>;
}

export function createVersusInterruptedGameRestorer(
  deps: InterruptedGameRestorerDeps,
): InterruptedGameRestorer {
  const { mode, campaignSession, editorMode } = deps;

  return Object.freeze<InterruptedGameRestorer>({
    canCapture: () =>
      isGameShown(deps.document) &&
      !mode.versus &&
      !mode.demo &&
      (mode.running || mode.paused || deps.socialGameplayActive()),

    restore(snapshot, onStarted) {
      const { worldRef, onlineWorld, state } = snapshot;
      campaignSession.worldMode = state.campaignWorldMode;
      campaignSession.practiceReturnContext = state.practiceReturnContext;
      editorMode.playtest = state.editorPlayMode;
      editorMode.playContext = state.editorPlayContext;
      return deps.launchGameplay({
        worldRef,
        onlineWorld,
        startLevel: state.level,
        loaderDelayMs: 0,
        options: {
          practice: state.practiceMode,
          survival: state.survivalMode,
          inferno: state.infernoMode,
          editorPlay: state.editorPlayMode,
          skipInitialSpawn: true,
          skipIntro: true,
          restoredSnapshot: true,
          onStarted() {
            if (deps.activeSnapshot() !== snapshot) return;
            deps.restoreCheckpoint(snapshot);
            deps.clearPausedGame();
            onStarted();
          },
        },
      });
    },
  });
}
