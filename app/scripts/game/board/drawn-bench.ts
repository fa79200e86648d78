import type { FallingPiece } from '../piece/types';
import { drawnBoard, drawnCell } from './board-drawing';
import { createRulesBench, type RulesBench, type RulesBenchOptions } from './rules-bench';
import { seededRandom } from './seeded-random';
import { slotX, slotY } from './slot-center';

export interface DrawnBenchOptions extends Partial<RulesBenchOptions> {
  /** The falling piece as it is drawn on a board, and where it is; row 0 by default. */
  piece?: string;
  col?: number;
  row?: number;
}

/** The rules on a drawn board, for tests. The next pieces are circles in the first column. */
export function drawnBench(drawing: string, options: DrawnBenchOptions = {}): RulesBench {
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
