import type { BoardCell, Grid } from '../game/board/types';
import type { VersusAttackContext, VersusAttackPayload } from '../versus/attacks/attack-dispatcher';
import type { TimedAttackKind } from '../versus/attacks/attack-state';
import type { InfernoAttackKind } from './attack-table';

const TIMED_SECONDS = 30;

export interface InfernoAttackAdapterDeps {
  cols(): number;
  minCols: number;
  xp(): number;
  board(): { grid: Grid };
  isMessReplaceable(cell: BoardCell): boolean;
  isParasiteHost(cell: BoardCell): boolean;
  newId(): string;
  /** A wall as the cards roll it, as wide as the board. */
  wallRows(): string[][];
  messGeneration(): number;
  shrinkGeneration(): number;
  generation(kind: TimedAttackKind): number;
  dispatch(payload: VersusAttackPayload, context: VersusAttackContext): unknown;
  clearWall(): void;
  clearShrink(): void;
  clearMess(): void;
  clearParasites?(): void;
  releaseState(): void;
}

/** The boss's summoned attacks: those that players send each other, with the boss as their sender. */
export interface InfernoAttackAdapter {
  /** Whether the attack would change anything now. */
  available(kind: InfernoAttackKind): boolean;
  /** False when it can't hit, else what the effect answers. */
  apply(kind: InfernoAttackKind): unknown;
  /** Ends every effect and drops those that wait. Hallucinations run out by themselves. */
  clear(): void;
}

export function createInfernoAttackAdapter(deps: InfernoAttackAdapterDeps): InfernoAttackAdapter {
  const someCell = (test: (cell: BoardCell) => boolean): boolean =>
    deps.board().grid.some((row) => row.some((cell) => cell !== null && test(cell)));

  function available(kind: InfernoAttackKind): boolean {
    switch (kind) {
      case 'shrink_zone':
        return deps.cols() > deps.minCols;
      case 'steal_xp':
        return deps.xp() > 0;
      case 'mess':
        return someCell(deps.isMessReplaceable);
      case 'parasite_swarm':
        return someCell(deps.isParasiteHost);
      case 'wallup':
      case 'reverse':
      case 'time_speed':
      case 'fall_speed':
      case 'hide_next':
      case 'hallucinations':
        return true;
      default:
        return false;
    }
  }

  function details(kind: InfernoAttackKind): Partial<VersusAttackPayload> {
    switch (kind) {
      case 'wallup':
        return { wallRows: deps.wallRows() };
      case 'mess':
        return { levelGeneration: deps.messGeneration() };
      case 'shrink_zone':
        return { levelGeneration: deps.shrinkGeneration() };
      case 'reverse':
      case 'time_speed':
      case 'fall_speed':
      case 'hide_next':
        return { levelGeneration: deps.generation(kind), durationSeconds: TIMED_SECONDS };
      default:
        return {};
    }
  }

  return {
    available,
    apply: (kind) =>
      available(kind) && deps.dispatch({ id: deps.newId(), kind, ...details(kind) }, { from: 'inferno' }),
    clear() {
      deps.clearWall();
      deps.clearShrink();
      deps.clearMess();
      deps.clearParasites?.();
      deps.releaseState();
    },
  };
}
