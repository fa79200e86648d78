/** Holds a solo game while the player deals with a challenge, and resumes only a game that it paused itself. */

export interface ChallengePausePorts {
  isVersus(): boolean;
  isRunning(): boolean;
  isPaused(): boolean;
  isDemo(): boolean;
  showPause(): void;
  hidePause(): void;
  /** The solo game is put by for a match that starts, and comes back after it. */
  interruptedGameStarting(): boolean;
}

export interface ChallengePauseSession {
  setNoticeFocused(value: boolean): void;
  setRoomActive(value: boolean): void;
  /** Somebody else will resume the game. */
  clearPausedGame(): void;
  /** The player is in a game of his own, be it paused. */
  isSoloGame(): boolean;
  /** The player is in a match's room. */
  isRoomActive(): boolean;
  sync(): void;
  /** Forgets everything and resumes nothing. */
  release(): void;
}

export function createChallengePauseSession(ports: ChallengePausePorts): ChallengePauseSession {
  let noticeFocused = false;
  let roomActive = false;
  let pausedGame = false;

  function sync(): void {
    if (ports.isVersus()) {
      pausedGame = false;
    } else if (noticeFocused || roomActive) {
      if (!ports.isRunning() || ports.isPaused() || ports.isDemo()) return;
      ports.showPause();
      pausedGame = ports.isPaused();
    } else if (pausedGame && !ports.interruptedGameStarting()) {
      pausedGame = false;
      if (ports.isPaused()) ports.hidePause();
    }
  }

  return Object.freeze({
    setNoticeFocused(value: boolean) {
      noticeFocused = value;
      sync();
    },
    setRoomActive(value: boolean) {
      roomActive = value;
      sync();
    },
    clearPausedGame() {
      pausedGame = false;
    },
    isSoloGame: () => !ports.isVersus() && !ports.isDemo() && (ports.isRunning() || ports.isPaused()),
    isRoomActive: () => roomActive,
    sync,
    release() {
      noticeFocused = roomActive = pausedGame = false;
    },
  });
}
