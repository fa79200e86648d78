import type { GameplayStartOptions } from './start-options';

/** What the record of a new game is opened with. */
export interface GameStartDetails {
  restoredSnapshot: boolean;
  versusContinuation: boolean;
  /** Empty outside a match. */
  challengeId: string;
}

export interface PreparedLevelServices {
  /** False while the player has turned to something else. */
  isAudioActive(): boolean;
  /** Made on demand; nothing when there can't be one. */
  audioContext(): unknown;
  pauseMusic(): void;
  isDemo(): boolean;
  clearDemoAudioPending(): void;
  playLevelMusic(): void;
  /** Puts every block of the board in its place. */
  finishBoardArrival?(): void;
  /** Wakes the cursed statues that stand free. */
  wakeCoveredStatues(): void;
  recordGameStart(details: GameStartDetails): unknown;
  /** True is only asked for: something may still hold play. */
  setRunning(running: boolean): void;
  spawnBlock(): void;
  /** Lets the demo end by itself after a while. */
  armDemoExit(): void;
}

export interface PreparedLevelActivatorDeps extends PreparedLevelServices {
  options: GameplayStartOptions;
  versusContinuation: boolean;
}

/** Switches one prepared level on. */
export interface PreparedLevelActivator {
  /** Starts the level's music, once. */
  playMusic(): void;
  activate(): void;
}

export function createPreparedLevelActivator(services: PreparedLevelActivatorDeps): PreparedLevelActivator {
  const { options, versusContinuation } = services;
  let musicStarted = false;

  function playMusic(): void {
    if (musicStarted || options.silentAudio || !services.audioContext()) return;
    musicStarted = true;
    if (services.isDemo()) services.clearDemoAudioPending();
    services.playLevelMusic();
    // Otherwise the menu's music would be what comes back with the player.
    if (!services.isAudioActive()) services.pauseMusic();
  }

  return Object.freeze({
    playMusic,
    activate() {
      services.finishBoardArrival?.();
      playMusic();
      services.wakeCoveredStatues();
      services.recordGameStart({
        restoredSnapshot: Boolean(options.restoredSnapshot),
        versusContinuation,
        challengeId: options.versusChallengeId ?? '',
      });
      // Who restores a game lets it run when it is complete.
      if (!options.restoredSnapshot) services.setRunning(true);
      if (!options.skipInitialSpawn) services.spawnBlock();
      options.onStarted?.();
      if (services.isDemo() && !options.disableDemoEndTimer) services.armDemoExit();
    },
  });
}
