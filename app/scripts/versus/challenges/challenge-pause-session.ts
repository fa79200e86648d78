import type { RunMode } from '../../game/engine/types';

/** Holds a solo game while the player deals with a challenge, and resumes only a game that it paused itself. */

export interface ChallengePausePorts {
  mode: Pick<RunMode, 'versus' | 'coop' | 'paused' | 'demo'>;
  isRunning(): boolean;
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
  const { mode } = ports;

  /** It begins while its room still stands, and nothing pauses it. */
  const isInMatch = (): boolean => mode.versus || mode.coop;

  function sync(): void {
    if (isInMatch()) {
      pausedGame = false;
    } else if (noticeFocused || roomActive) {
      if (!ports.isRunning() || mode.paused || mode.demo) return;
      ports.showPause();
      pausedGame = mode.paused;
    } else if (pausedGame && !ports.interruptedGameStarting()) {
      pausedGame = false;
      if (mode.paused) ports.hidePause();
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
    isRoomActive: () => roomActive,
    sync,
    release() {
      noticeFocused = roomActive = pausedGame = false;
    },
  });
}
