/*
 * Runs the demo from the idle menu: it picks a level, loads its world, starts the game and later
 * goes on with other levels. Loading takes time, so whatever was begun before an await has to
 * prove afterwards that it is still wanted. For that, start and stop raise the shared
 * demoStartToken, and each pending run compares it with the value it remembers. The flags in
 * runMode are shared with the rest of the game.
 */
import type { RunMode } from '../engine/types';
import type { WorldRef } from '../render/world-asset-resolver';
import { type DemoWorld, randomDemoCampaignLevel } from './demo-level';

export interface GameplayDemoDeps {
  runMode: Pick<RunMode, 'demo' | 'demoStartToken' | 'demoAudioPendingOnFocus' | 'running' | 'paused'>;

  campaignWorlds(): readonly DemoWorld[];
  /** The world in which the map shows the level. */
  campaignWorldForGlobalLevel(globalLevel: number): WorldRef;
  levelConfig(globalLevel: number): { world?: string | number } | null | undefined;
  preloadWorldUiAssets(world: WorldRef): Promise<unknown>;
  prepareWorldUiForDisplay(world: WorldRef): Promise<unknown>;

  audioActive(): boolean;
  unlockAudio(): void;
  playLevelMusic(): void;

  showStartScreen(options: { playMusic: boolean }): void;
  hideStartScreen(): void;
  /** The main menu lies open and nobody uses it. */
  mainMenuEligible(): boolean;
  stopAttractor(): void;
  clearRankingsAttractor(): void;
  rescheduleAttractor(): void;

  startGame(globalLevel: number, options: { demo: true; silentAudio: boolean }): void;

  cancelTrailerCapture(): void;
  cancelLevelIntro(): void;
  cancelSkullDeath(): void;
  releaseHeldInput(): void;
  clearBufferedMove(): void;
  clearCurrent(): void;
  /** Also listens for what ends the demo, or no longer. */
  setDemoMode(active: boolean): void;
  resetAdminBot(): void;
  setPromptVisible(visible: boolean): void;

  setLevel(globalLevel: number): void;
  applyLevelConfig(options: { resetBoard: true }): void;
  prepareBoardArrival(): void;
  finishBoardArrival(): void;
  resetMissionProgress(): void;
  resetScore(): void;
  resetTime(): void;
  chooseNextPiece(): void;
  refreshNextDisplay(): void;
  resetScoreDisplay(): void;
  updateUI(): void;
  showLevelIntro(goOn: () => void): void;
  startAfterLevelIntro(goOn: () => void): void;
  spawnBlock(): void;
}

/** A game that plays itself while the main menu is left alone. */
export interface GameplayDemoLifecycle {
  start(): Promise<void>;
  stop(options?: { showMenu?: boolean; playMusic?: boolean }): void;
  /** Goes on with another level after a lost game; without a level it stops. */
  restartLevel(globalLevel: number | null): Promise<void>;
  randomCampaignLevel(): number | null;
}

export function createGameplayDemoLifecycle(deps: GameplayDemoDeps): GameplayDemoLifecycle {
  const { runMode } = deps;

  const randomCampaignLevel = (): number | null => randomDemoCampaignLevel(deps.campaignWorlds());

  const worldRefForLevel = (globalLevel: number): WorldRef =>
    deps.campaignWorldForGlobalLevel(globalLevel) || deps.levelConfig(globalLevel)?.world || 1;

  // Failures are logged and not passed on, so both callers go on without the art. They have to ask
  // isCurrent again themselves, because this also returns normally when the run has been
  // overtaken.
  async function prepareWorld(globalLevel: number, isCurrent: () => boolean, failure: string): Promise<void> {
    try {
      const world = worldRefForLevel(globalLevel);
      await deps.preloadWorldUiAssets(world);
      if (isCurrent()) await deps.prepareWorldUiForDisplay(world);
    } catch (error) {
      console.warn(failure, error);
    }
  }

  function stop({ showMenu = true, playMusic = true } = {}): void {
    // Comes before everything else: a start or restart that still waits for its world now holds an
    // old token and gives up.
    runMode.demoStartToken++;
    deps.cancelTrailerCapture();
    deps.cancelLevelIntro();
    deps.cancelSkullDeath();
    runMode.running = false;
    runMode.paused = false;
    deps.releaseHeldInput();
    deps.clearBufferedMove();
    deps.clearCurrent();
    deps.setDemoMode(false);
    deps.resetAdminBot();
    runMode.demoAudioPendingOnFocus = false;
    deps.setPromptVisible(false);
    if (showMenu) deps.showStartScreen({ playMusic });
  }

  return {
    randomCampaignLevel,
    stop,

    async start() {
      deps.stopAttractor();
      deps.clearRankingsAttractor();
      const globalLevel = randomCampaignLevel();
      // Without a playable level the demo can't run. Both attractors have been stopped above, so
      // the wait has to be set up anew.
      if (globalLevel === null) {
        deps.rescheduleAttractor();
        return;
      }
      // Raising the token also overtakes an earlier start that is still loading. With the token at
      // 4, this run holds 5, and the next start or stop makes it 6.
      const token = ++runMode.demoStartToken;
      // Leaving the idle menu counts as well, even when nobody has raised the token.
      const isCurrent = () => runMode.demoStartToken === token && deps.mainMenuEligible();
      const isSilent = !deps.audioActive();
      runMode.demoAudioPendingOnFocus = isSilent;
      if (!isSilent) deps.unlockAudio();

      await prepareWorld(globalLevel, isCurrent, 'Demo preload failed; starting anyway');
      if (!isCurrent()) return;
      try {
        // The player may have turned away while the level loaded, or come back.
        const silentAudio = !deps.audioActive();
        runMode.demoAudioPendingOnFocus = silentAudio;
        deps.startGame(globalLevel, { demo: true, silentAudio });
      } catch (error) {
        // Where nothing can be drawn in 3D, the menu stays.
        console.warn('Demo could not start', error);
        return;
      }
      // Only after startGame has succeeded, so an exception there leaves the menu on the screen.
      deps.hideStartScreen();
    },

    async restartLevel(globalLevel) {
      // Levels count from 1, so 0 is treated like null.
      if (!globalLevel) {
        stop();
        return;
      }
      // Read but not raised: this belongs to the demo that is already running, and a stop in the
      // meantime makes the two differ.
      const token = runMode.demoStartToken;
      // The menu is hidden by now, so demo mode is asked for instead of mainMenuEligible.
      const isCurrent = () => runMode.demo && runMode.demoStartToken === token;
      // Checks at the moment of the call, not when the callback is handed over. The intro may call
      // back long after the demo has ended.
      const ifCurrent = (step: () => void) => () => {
        if (isCurrent()) step();
      };
      await prepareWorld(globalLevel, isCurrent, 'Demo level preload failed; continuing anyway');
      if (!isCurrent()) return;

      deps.setLevel(globalLevel);
      deps.applyLevelConfig({ resetBoard: true });
      deps.prepareBoardArrival();
      deps.resetMissionProgress();
      deps.resetScore();
      deps.resetTime();
      deps.chooseNextPiece();
      deps.refreshNextDisplay();
      deps.resetScoreDisplay();
      deps.updateUI();

      const play = () => {
        deps.finishBoardArrival();
        // The defeat has ended the last level's. Who is away hears it on coming back.
        runMode.demoAudioPendingOnFocus = !deps.audioActive();
        if (!runMode.demoAudioPendingOnFocus) deps.playLevelMusic();
        // Set before the first piece spawns, so spawnBlock already finds a running game.
        runMode.running = true;
        deps.spawnBlock();
      };
      // Guarded twice, as the demo can end during the intro or between the intro and the start of
      // play.
      deps.showLevelIntro(ifCurrent(() => deps.startAfterLevelIntro(ifCurrent(play))));
    },
  };
}
