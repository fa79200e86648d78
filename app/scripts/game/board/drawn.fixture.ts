import { seededRandom } from '../../rules/seeded-random';
import { slotX, slotY } from '../../rules/slot-center';
import type { FallingPiece } from '../piece/types';
import { drawnBoard, drawnCell } from './board-drawing.fixture';
import {
  type BenchSpecials,
  createRulesBench,
  type RulesBench,
  type RulesBenchOptions,
} from './rules.fixture';

export interface DrawnBenchOptions extends Partial<RulesBenchOptions> {
  /** The falling piece as it is drawn on a board, and where it is; row 0 by default. */
  piece?: string;
  col?: number;
  row?: number;
  /** Builds on these rules instead of the plain ones, so that the benches of several blocks can be joined. */
  base?(drawing: string, options: DrawnBenchOptions): RulesBench;
}

/** The special blocks of two benches on one board. `first` answers before `second`. */
export function joinSpecials(first: BenchSpecials, second: BenchSpecials = {}): BenchSpecials {
  return {
    ...second,
    ...first,
    update(delta) {
      first.update?.(delta);
      second.update?.(delta);
    },
    resolveTurnEnd: () => Boolean(first.resolveTurnEnd?.() || second.resolveTurnEnd?.()),
  };
}

/** The rules on a drawn board, for tests. The next pieces are circles in the first column. */
export function drawnBench(drawing: string, { base, ...options }: DrawnBenchOptions = {}): RulesBench {
  if (base) return base(drawing, options);
  const { piece, col = 0, row = 0 } = options;
  const bench = createRulesBench({
    grid: drawnBoard(drawing),
    random: seededRandom(1),
    nextPiece: () => ({ type: 0, col: 0 }),
    ...options,
  });
  if (!piece) return bench;
  const { type = -1, obj, _rotation } = drawnCell(piece);
  obj.position.set(slotX(col, bench.gameBoard.grid[0].length), slotY(row), 0);
  bench.gameBoard.current = {
    type,
    obj,
    row,
    col,
    _rotation,
    vy: slotY(row),
    lockTimer: 0,
    fastDrop: false,
    forceDrop: false,
    spawnAge: 0,
    iceControlLocked: false,
    lucky: false,
  } satisfies FallingPiece;
  return bench;
}
