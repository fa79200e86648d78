/** What the board has left to do before the next piece may come. A count above 0 counts as true. */
export type PendingResolution = Readonly<Record<string, boolean | number>>;

/** What else can hold the next piece back. */
export interface IdleGameplayState {
  running: boolean;
  current: unknown;
  pendingLevelAdvance: boolean;
  pendingCascade: boolean;
  potionEffectPending: boolean;
}

export interface IdleGameplayRecoveryDeps {
  pendingResolution(): PendingResolution;
  idleState(): IdleGameplayState;
  boardSettled(): boolean;
  /** Has the board matched for a piece that never landed. */
  matchForLostPiece?(): void;
  /** True when the board has something left to do: the turn then ends after that. */
  resolveTurnEndBoardEffects(): boolean;
  /** True when a pending hazard took the turn. */
  applySurvivalHazard(): boolean;
  spawnBlock(): void;
  shouldStayPaused?(): boolean;
  /** True when the level is won and gets completed instead. */
  completeFinishedMissions?(): boolean;
  /** Anything at all holds play. */
  resumeBlocked?(): boolean;
  /** False when play doesn't go on after all. */
  setRunning?(): boolean;
  canSpawnOnResume?(): boolean;
  /** Takes up the moves and drops of keys that are still held down. */
  restorePhysicalHolds?(): void;
}

/** Keeps a game from standing still: gives an idle board its next piece, and decides when play goes on. */
export interface IdleGameplayRecovery {
  /** What is named `besides` doesn't count. */
  hasPendingBoardResolution(besides?: string): boolean;
  /** True when it gave the board its next turn. */
  repairIfNeeded(): boolean;
  /** True when play went on. */
  resumeIfNotPaused(): boolean;
}

export function createIdleGameplayRecovery(deps: IdleGameplayRecoveryDeps): IdleGameplayRecovery {
  function hasPendingBoardResolution(besides?: string): boolean {
    const pending = deps.pendingResolution();
    for (const name in pending) if (name !== besides && pending[name]) return true;
    return !deps.boardSettled();
  }

  function isIdle(game: IdleGameplayState): boolean {
    if (!game.running || game.current) return false;
    if (game.pendingLevelAdvance || game.pendingCascade || game.potionEffectPending) return false;
    return !deps.resumeBlocked?.();
  }

  return Object.freeze({
    hasPendingBoardResolution,
    repairIfNeeded() {
      if (!isIdle(deps.idleState())) return false;
      deps.matchForLostPiece?.();
      if (hasPendingBoardResolution()) return false;
      if (!deps.resolveTurnEndBoardEffects() && !deps.applySurvivalHazard()) deps.spawnBlock();
      return true;
    },
    resumeIfNotPaused() {
      if (deps.shouldStayPaused?.()) return false;
      if (deps.completeFinishedMissions?.()) return false;
      if (deps.resumeBlocked?.() || deps.setRunning?.() === false) return false;
      if (deps.canSpawnOnResume?.() && !deps.resolveTurnEndBoardEffects()) deps.spawnBlock();
      deps.restorePhysicalHolds?.();
      return true;
    },
  });
}
