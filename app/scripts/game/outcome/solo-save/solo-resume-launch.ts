/*
 * Brings a saved solo game back through the gameplay launcher. It sets the campaign session,
 * launches the saved level, has the start hook put the record back, and then plays the count-in,
 * whose result is the answer.
 */
import type { GameplayLauncher } from '../../stage/gameplay-launcher';
import type { SoloMode, SoloSave } from './types';

export interface SoloResumeLaunchDeps {
  campaignSession: { worldMode: string; practiceReturnContext: unknown };
  launchGameplay: GameplayLauncher['launch'];
  saveMode(): SoloMode | null;
  returnToMenu(): void;
  /** Counts the player in, up to GO. False when that was cancelled. */
  playResumeIntro(): Promise<boolean>;
}

/** Launches a saved game, and answers whether it may be played again. */
export function createSoloResumeLaunch(deps: SoloResumeLaunchDeps) {
  const { campaignSession } = deps;

  async function launchRestored(save: SoloSave, restore: () => void): Promise<boolean> {
    let restored = false;
    try {
      await deps.launchGameplay({
        worldRef: save.worldRef,
        startLevel: save.state.level,
        loaderDelayMs: 0,
        options: {
          survival: save.mode === 'survival',
          restoredSnapshot: true,
          skipIntro: true,
          skipInitialSpawn: true,
          // The flag is set after restore returns, so a restore that throws leaves it false.
          onStarted() {
            restore();
            restored = true;
          },
        },
      });
    } catch (error) {
      deps.returnToMenu();
      throw error;
    }
    // A launch can resolve without having reached onStarted; then no game was put back.
    if (!restored) deps.returnToMenu();
    return restored;
  }

  return async (save: SoloSave, restore: () => void): Promise<boolean> => {
    campaignSession.worldMode = save.state.campaignWorldMode || 'campaign';
    campaignSession.practiceReturnContext = null;
    // The mode is asked again because the launch is awaited and play may have changed meanwhile.
    if (!(await launchRestored(save, restore)) || deps.saveMode() !== save.mode) return false;
    return deps.playResumeIntro();
  };
}
