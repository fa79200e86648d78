import { joinChain, ownChainOf } from '../../board/matching/joined-chains';
import type { MatchWaveOptions } from '../../board/matching/match-wave';
import type { BoardCell, CascadeState, GravityBlocker, GridPosition } from '../../board/types';
import type { GearAnimation } from './animation-controller';

/** The blocks that gears have turned in one landing, waiting for the last of them to come to rest. */
export interface GearMatchBatch {
  remaining: number;
  cells: BoardCell[];
  cascadeState: CascadeState | null;
}

export interface GearMatchSessionDeps {
  /** Batches that still wait. A board reset empties it, and they resolve nothing. */
  pending(): Set<unknown>;
  running(): boolean;
  findGridCellRef(cell: BoardCell): GridPosition | null;
  isMatchableCell(row: number, col: number): boolean;
  resolvingCombo(): CascadeState | null;
  setResolvingCombo(cascade: CascadeState): void;
  newCascadeState(): CascadeState;
  processMatchWave(options: MatchWaveOptions): number;
  cascadeWaveHadMatches(cascade: CascadeState, gained: number): boolean;
  addCascadeWaveScore(cascade: CascadeState, gained: number): void;
  /** The falling piece, if any. */
  current(): unknown;
  currentGravityBlockers(): readonly GravityBlocker[];
  pushedGravityHoldBlockers(): readonly GravityBlocker[];
  playMatchSound(): void;
  /** Lets the next piece fall while the cascade resolves. */
  setBoardIceAsyncResolution(value: boolean): void;
}

export interface GearMatchSession {
  /** False when no animation still runs: the caller then matches the turned blocks at once. */
  defer(options: { animations: readonly GearAnimation[]; cascadeState: CascadeState | null }): boolean;
  resolve(batch: GearMatchBatch): void;
}

/** Matches the blocks that gears have turned, once they have all come to rest. */
export function createGearMatchSession(deps: GearMatchSessionDeps): GearMatchSession {
  function turnedAnchors({ cells }: GearMatchBatch): GridPosition[] {
    return cells.flatMap((cell) => {
      const at = deps.findGridCellRef(cell);
      return at && deps.isMatchableCell(at.row, at.col) ? [at] : [];
    });
  }

  function resolve(batch: GearMatchBatch): void {
    if (!deps.pending().delete(batch) || !deps.running()) return;
    const anchors = turnedAnchors(batch);
    if (anchors.length === 0) return;
    const running = deps.resolvingCombo();
    const cascadeState = ownChainOf(running) ?? batch.cascadeState ?? deps.newCascadeState();
    const gained = deps.processMatchWave({
      ...(anchors.length === 1 ? { anchor: anchors[0] } : { anchors }),
      cascadeState,
      gravityBlockers: deps.current() ? deps.currentGravityBlockers() : deps.pushedGravityHoldBlockers(),
    });
    if (!deps.cascadeWaveHadMatches(cascadeState, gained)) return;
    deps.playMatchSound();
    deps.addCascadeWaveScore(cascadeState, gained);
    deps.setResolvingCombo(joinChain(running, cascadeState));
    deps.setBoardIceAsyncResolution(true);
  }

  return {
    defer({ animations, cascadeState }) {
      const running = animations.filter((animation) => !animation._completionFired);
      if (running.length === 0) return false;
      const batch: GearMatchBatch = {
        remaining: running.length,
        cells: running.flatMap(({ blockCell }) => blockCell ?? []),
        cascadeState,
      };
      deps.pending().add(batch);
      for (const animation of running) {
        animation.onComplete = () => {
          if (deps.pending().has(batch) && --batch.remaining === 0) resolve(batch);
        };
      }
      return true;
    },
    resolve,
  };
}
