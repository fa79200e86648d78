import { findCellRef } from './board-interaction';
import { dieOnSkull, type SkullContactDeps, standsOnDeadlySkull } from './contacts/skull';
import type { BoardCell, CascadeState, Grid } from './types';

/** How long a pushed board must rest before its skulls and its matches are looked at. */
export const PUSH_SETTLE_DELAY_MS = 300;

export interface PushedBoardSnapshot {
  pendingPushedSkullCells: BoardCell[];
  pendingPushedBoardMatch: boolean;
  pushedBoardCascade: CascadeState | null;
  /** Milliseconds left of the settle delay: a deadline means nothing after an interruption. */
  pushedSettleRemaining: number;
  pushGravityHoldCells: BoardCell[];
}

export interface PushedBoardState {
  /** Pushed cells whose skull contact is still to be checked. */
  pendingSkullCells: BoardCell[];
  pendingBoardMatch: boolean;
  cascade: CascadeState | null;
  /** Time until which the pushed board must rest; 0 while no delay runs. */
  settleReadyAt: number;
  /** Pushed cells whose slide still holds up gravity in their new slot. */
  gravityHoldCells: BoardCell[];
  reset(): void;
  snapshot(): PushedBoardSnapshot;
  restore(snapshot: Partial<PushedBoardSnapshot>): void;
}

export function createPushedBoardRuntimeState(now: () => number): PushedBoardState {
  const state: PushedBoardState = {
    pendingSkullCells: [],
    pendingBoardMatch: false,
    cascade: null,
    settleReadyAt: 0,
    gravityHoldCells: [],
    reset: () => state.restore({}),
    snapshot: () => ({
      pendingPushedSkullCells: state.pendingSkullCells,
      pendingPushedBoardMatch: state.pendingBoardMatch,
      pushedBoardCascade: state.cascade,
      pushedSettleRemaining: state.settleReadyAt ? Math.max(0, state.settleReadyAt - now()) : 0,
      pushGravityHoldCells: state.gravityHoldCells,
    }),
    restore(snapshot) {
      state.pendingSkullCells = snapshot.pendingPushedSkullCells ?? [];
      state.pendingBoardMatch = Boolean(snapshot.pendingPushedBoardMatch);
      state.cascade = snapshot.pushedBoardCascade ?? null;
      state.settleReadyAt = snapshot.pushedSettleRemaining ? now() + snapshot.pushedSettleRemaining : 0;
      state.gravityHoldCells = snapshot.pushGravityHoldCells ?? [];
    },
  };
  return state;
}

export interface PushedBoardSettlementDeps {
  state: PushedBoardState;
  now(): number;
  delayMs: number;
  piecesSettled(): boolean;
  running(): boolean;
  checkSkullDeaths(movedCells: readonly BoardCell[]): boolean;
}

export interface PushedBoardSettlement {
  /** Whether the pushed board has rested long enough. Any movement starts the delay anew. */
  ready(): boolean;
  /** True when a death took over. */
  resolveSkullDeaths(): boolean;
}

export function createPushedBoardSettlement(deps: PushedBoardSettlementDeps): PushedBoardSettlement {
  const { state } = deps;

  function ready(): boolean {
    if (!deps.piecesSettled()) {
      state.settleReadyAt = 0;
      return false;
    }
    if (state.settleReadyAt === 0) {
      state.settleReadyAt = deps.now() + deps.delayMs;
      return false;
    }
    return deps.now() >= state.settleReadyAt;
  }

  return {
    ready,
    resolveSkullDeaths() {
      if (!deps.running() || state.pendingSkullCells.length === 0 || !ready()) return false;
      const cells = state.pendingSkullCells;
      state.pendingSkullCells = [];
      return deps.checkSkullDeaths(cells);
    },
  };
}

/** Deaths of cells that were pushed onto a skull. True when one took over. */
export function resolvePushedSkullDeaths(
  movedCells: readonly BoardCell[],
  deps: SkullContactDeps & { grid(): Grid },
): boolean {
  for (const cell of movedCells) {
    const slot = findCellRef(deps.grid(), cell);
    if (!slot) continue;
    cell._landedOnSkullByGravity = undefined;
    const below = deps.grid()[slot.row + 1]?.[slot.col];
    if (standsOnDeadlySkull(cell, below, deps) && dieOnSkull(cell, below, deps)) return true;
  }
  return false;
}
