import type { RunMode } from '../../game/engine/types';
import type { GameplayLauncher } from '../../game/stage/gameplay-launcher';
import { isGameShown } from '../../runtime/start-screen';
import type { InterruptedGameSnapshot } from './snapshot';

export interface InterruptedGameRestorerDeps {
  document: Pick<Document, 'getElementById'>;
  mode: Pick<RunMode, 'versus' | 'coop' | 'demo' | 'running' | 'paused'>;
  /** The player counts as playing, also between two levels. */
  socialGameplayActive(): boolean;
  /** The settings are open, and lead back to the pause menu. */
  settingsCoverPause(): boolean;
  /** Of a run that stands between two levels, or at its end. */
  wayBack(): (() => void) | null;
  campaignSession: { worldMode: string; practiceReturnContext: unknown };
  editorMode: { playtest: boolean; playContext: unknown };
  launchGameplay: GameplayLauncher['launch'];
  activeSnapshot(): InterruptedGameSnapshot | null;
  restoreCheckpoint(snapshot: InterruptedGameSnapshot): void;
  clearPausedGame(): void;
}

export interface InterruptedGameRestorer {
  /** A solo game is on screen, or the map between its levels. */
  canCapture(): boolean;
  /** Launches the snapshot's level and puts the snapshot onto it. Fails when either fails. */
  restore(snapshot: InterruptedGameSnapshot, onStarted: () => void): Promise<unknown>;
}

export function createVersusInterruptedGameRestorer(
  deps: InterruptedGameRestorerDeps,
): InterruptedGameRestorer {
  const { mode, campaignSession, editorMode } = deps;

  return Object.freeze<InterruptedGameRestorer>({
    canCapture() {
      if (mode.versus || mode.demo) return false;
      if (deps.wayBack() !== null) return true;
      // Nobody goes on with a shared game alone.
      if (mode.coop) return false;
      if (mode.paused || deps.settingsCoverPause()) return true;
      return isGameShown(deps.document) && (mode.running || deps.socialGameplayActive());
    },

    async restore(snapshot, onStarted) {
      const { worldRef, onlineWorld, state } = snapshot;
      campaignSession.worldMode = state.campaignWorldMode;
      campaignSession.practiceReturnContext = state.practiceReturnContext;
      editorMode.playtest = state.editorPlayMode;
      editorMode.playContext = state.editorPlayContext;
      let restored = false;
      await deps.launchGameplay({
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
            restored = true;
          },
        },
      });
      // Not earlier: every launch takes the map off the screen.
      if (restored) snapshot.wayBack?.();
    },
  });
}
