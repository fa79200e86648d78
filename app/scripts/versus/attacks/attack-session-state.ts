/** A wall that waits to rise. */
export interface QueuedWallAttack {
  id: string;
  /** Material ids, the top row first. */
  wallRows: readonly (readonly string[])[];
}

/** An attack that only counts on the level on which it arrived. */
export interface QueuedLevelAttack {
  id: string;
  levelGeneration: number;
}

/** Attacks on the whole board, in the order in which they came, and the memory of what has been seen. */
export interface VersusAttackSessionState {
  readonly wallQueue: QueuedWallAttack[];
  readonly shrinkZoneQueue: QueuedLevelAttack[];
  readonly messQueue: QueuedLevelAttack[];
  /** True the first time. */
  rememberAttackId(id: string): boolean;
  rememberResultId(id: string): boolean;
  clearResultIds(): void;
}

function remember(seen: Set<string>, id: string, limit: number): boolean {
  if (!id || seen.has(id)) return false;
  seen.add(id);
  for (const oldest of seen) {
    if (seen.size <= limit) break;
    seen.delete(oldest);
  }
  return true;
}

export function createVersusAttackSessionState({
  dedupLimit,
}: {
  dedupLimit: number;
}): VersusAttackSessionState {
  const attackIds = new Set<string>();
  const resultIds = new Set<string>();
  return {
    wallQueue: [],
    shrinkZoneQueue: [],
    messQueue: [],
    rememberAttackId: (id) => remember(attackIds, id, dedupLimit),
    rememberResultId: (id) => remember(resultIds, id, dedupLimit),
    clearResultIds: () => resultIds.clear(),
  };
}
