import type { InterruptingChallenge } from './snapshot';

/** All that the session knows of a snapshot. */
export interface HeldGame {
  /** Of the match that it waits for. */
  challengeId: string;
  detached: boolean;
}

export interface InterruptedGameSessionDeps<Snapshot extends HeldGame> {
  canCapture(): boolean;
  /** Counts at once what is being counted. */
  settleScore(): void;
  captureSnapshot(challenge: InterruptingChallenge): Snapshot;
  detachSnapshot(snapshot: Snapshot): boolean;
  disposeDetachedSnapshot(snapshot: Snapshot): void;
  /** For a game that was never taken apart. */
  resumePausedGame(): void;
  restoreDetachedGame(snapshot: Snapshot, onStarted: () => void): Promise<unknown>;
  onRestoreError(error: unknown): void;
}

/** The life of a solo game that an online match interrupts. It holds one at most. */
export interface InterruptedGameSession<Snapshot extends HeldGame = HeldGame> {
  readonly snapshot: Snapshot | null;
  /** The room has closed because its match starts. */
  readonly starting: boolean;
  readonly restoring: boolean;
  capture(challenge: InterruptingChallenge): boolean;
  /** Takes the captured game out of the live one. */
  detach(): boolean;
  /** Drops a game that is still in place. */
  discard(challengeId?: string): boolean;
  /** Drops the game for good: the player is back at the menu. */
  release(): boolean;
  /** Waits for the menu, too. A game that a match takes off the screen comes back to where it was by itself. */
  keepForMenu(comeBack: () => void): void;
  /** Opens what waits for the menu. */
  backInMenu(): void;
  /** True when the game of this challenge is on its way back. */
  restore(challenge: InterruptingChallenge): boolean;
  /** Answers `starting`. */
  roomActive(active: boolean, challenge: InterruptingChallenge): boolean;
  setStarting(value: boolean): void;
}

export function createVersusInterruptedGameSession<Snapshot extends HeldGame>(
  deps: InterruptedGameSessionDeps<Snapshot>,
): InterruptedGameSession<Snapshot> {
  let snapshot: Snapshot | null = null;
  let starting = false;
  let restoring = false;
  /** Of the room that the player sits in, also while its match is played. */
  let roomId: string | undefined;
  let kept: (() => void)[] = [];
  /** The held game waits since an earlier match: what is on the screen isn't its own. */
  let isFromEarlier = false;

  const heldForAnother = (challengeId: string | undefined): boolean =>
    Boolean(challengeId && snapshot?.challengeId && ![snapshot.challengeId, roomId].includes(challengeId));

  function capture(challenge: InterruptingChallenge): boolean {
    if (snapshot || !deps.canCapture()) return false;
    snapshot = deps.captureSnapshot(challenge);
    return true;
  }

  function discard(challengeId = ''): boolean {
    if (!snapshot || snapshot.detached || heldForAnother(challengeId)) return false;
    snapshot = null;
    return true;
  }

  function drop(): boolean {
    const dropped = snapshot;
    snapshot = null;
    if (dropped?.detached) deps.disposeDetachedSnapshot(dropped);
    return dropped !== null;
  }

  function backInMenu(): void {
    const waiting = kept;
    kept = [];
    for (const comeBack of waiting) comeBack();
  }

  async function bringBack(held: Snapshot): Promise<void> {
    restoring = true;
    try {
      if (held.detached) {
        await deps.restoreDetachedGame(held, () => {
          if (snapshot === held) snapshot = null;
        });
      } else {
        snapshot = null;
        deps.resumePausedGame();
      }
    } catch (error) {
      if (snapshot === held) drop();
      deps.onRestoreError(error);
    } finally {
      restoring = false;
    }
  }

  return Object.freeze<InterruptedGameSession<Snapshot>>({
    get snapshot() {
      return snapshot;
    },
    get starting() {
      return starting;
    },
    get restoring() {
      return restoring;
    },
    capture,
    discard,
    detach() {
      isFromEarlier = snapshot?.detached ?? false;
      if (snapshot?.detached) {
        // From the result of one match, the player has gone straight into the next.
        snapshot.challengeId = roomId ?? '';
        return true;
      }
      // Under the room, a jackpot may have paid out since, or a level may only have begun.
      if (deps.canCapture()) {
        deps.settleScore();
        snapshot = deps.captureSnapshot({ id: roomId ?? snapshot?.challengeId });
      }
      if (!snapshot) return false;
      snapshot.detached = deps.detachSnapshot(snapshot);
      return snapshot.detached;
    },
    release() {
      starting = false;
      backInMenu();
      return drop();
    },
    keepForMenu(comeBack) {
      if (!snapshot || isFromEarlier) kept.push(comeBack);
    },
    backInMenu,
    restore(challenge) {
      if (!snapshot || heldForAnother(challenge?.id)) return false;
      if (restoring) return true;
      starting = false;
      void bringBack(snapshot);
      return true;
    },
    roomActive(active, challenge) {
      if (active) {
        roomId = challenge?.id;
        capture(challenge);
      }
      starting = !active && challenge?.state === 'started' && !heldForAnother(challenge.id);
      if (!active && !starting) {
        discard(challenge?.id);
        // From the result of one match, the player may have looked into the room of the next.
        roomId = undefined;
      }
      return starting;
    },
    setStarting(value) {
      starting = value;
    },
  });
}
