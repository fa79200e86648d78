import type { BoardCell } from '../board/types';
import type { HookStealStage, HookStealStep } from '../piece/fall/piece-interaction-types';

/** How long a shielded hook waits between two flashes of its shield. */
const SHIELD_PULSE_MS = 5000;
const PLAIN_CELL_POINTS = 5;

/** One theft under way, kept on the hook's cell. */
export interface HookStealCycle {
  /** Where it began: a hook that moves starts anew. */
  row: number;
  col: number;
  phase: 'charge' | 'drain';
  lit: Set<BoardCell>;
  drained: Set<BoardCell>;
  /** Towards the next step. */
  elapsedMs: number;
  /** Points taken so far. */
  total: number;
}

/** Points that no theft has taken yet. All hooks draw on them, in the order of the board. */
interface Pool {
  points: number;
}

interface Hook {
  cell: BoardCell;
  row: number;
  col: number;
  /** The unbroken run of cells below the hook. */
  run: BoardCell[];
}

function runBelow({ grid, rows }: HookStealStep, row: number, col: number): BoardCell[] {
  const run: BoardCell[] = [];
  for (let at = row + 1; at < rows; at++) {
    const cell = grid[at][col];
    if (!cell) break;
    run.push(cell);
  }
  return run;
}

function reservedPoints({ grid, hookType }: HookStealStep): number {
  let total = 0;
  for (const row of grid) {
    for (const cell of row) if (cell?.type === hookType) total += cell._hookStealCycle?.total ?? 0;
  }
  return total;
}

const pointsOf = (step: HookStealStep, cell: BoardCell): number =>
  Math.round(step.pointsForCell(cell)) || PLAIN_CELL_POINTS;

/** Tells the views of a step, with what the player stands to lose. */
function stageCell(
  step: HookStealStep,
  kind: HookStealStage,
  { cell: hook }: Hook,
  cycle: HookStealCycle,
  target: BoardCell,
  pool: Pool,
): void {
  let threatened = 0;
  for (const cell of cycle.lit) threatened += pointsOf(step, cell);
  step.stage(kind, hook.obj, target.obj, cycle.total + Math.min(threatened, pool.points));
}

function cancelCycle(step: HookStealStep, hook: BoardCell, pool: Pool): void {
  const cycle = hook._hookStealCycle;
  if (!cycle) return;
  step.stage('cancel', hook.obj, undefined, cycle.total);
  pool.points += cycle.total;
  hook._hookStealCycle = undefined;
}

/** The time that is left for stealing once the pause is over; null while the hook pauses. */
function timeAfterPause(step: HookStealStep, hook: BoardCell, elapsedMs: number): number | null {
  if (hook._hookStealCooldownMs === undefined) hook._hookStealCooldownMs = 0;
  if (hook._hookStealCooldownMs === null) return elapsedMs;
  hook._hookStealCooldownMs += elapsedMs;
  const left = hook._hookStealCooldownMs - step.cooldownMs;
  if (left < 0) return null;
  hook._hookStealCooldownMs = null;
  return left;
}

function pulseShield(step: HookStealStep, hook: BoardCell, elapsedMs: number): void {
  hook._hookShieldElapsedMs = (hook._hookShieldElapsedMs ?? 0) + elapsedMs;
  if (hook._hookShieldElapsedMs < SHIELD_PULSE_MS) return;
  hook._hookShieldElapsedMs %= SHIELD_PULSE_MS;
  step.pulseShield(hook.obj);
}

/** Hands the loss over. The hook pauses from its arrival on, unless a turn of the board came between. */
function sendLoss(step: HookStealStep, { cell: hook, row, col }: Hook, total: number): boolean {
  const epoch = hook._hookStealEpoch ?? 0;
  let arrived = false;
  const complete = () => {
    if (arrived || (hook._hookStealEpoch ?? 0) !== epoch) return;
    arrived = true;
    hook._hookStealWaiting = undefined;
    hook._hookStealCooldownMs = 0;
  };
  hook._hookStealWaiting = true;
  const { x, y } = step.cellPos(row, col);
  const flight = step.steal(total, x, y, hook.obj, complete);
  if (!flight && !arrived) hook._hookStealWaiting = undefined;
  return Boolean(flight) || arrived;
}

/** Plays a theft on, step by step. True when its loss was handed over. */
function playCycle(step: HookStealStep, hook: Hook, cycle: HookStealCycle, pool: Pool): boolean {
  const { run } = hook;
  const pending = run.filter((cell) => !cycle.drained.has(cell));
  const nextUnlit = () => pending.find((cell) => !cycle.lit.has(cell));

  for (const cell of cycle.lit) {
    if (run.includes(cell)) continue;
    cycle.lit.delete(cell);
    stageCell(step, 'unlight', hook, cycle, cell, pool);
  }
  cycle.phase = nextUnlit() ? 'charge' : 'drain';

  for (;;) {
    const stepMs = cycle.phase === 'charge' ? step.chargeMs : step.drainMs;
    if (cycle.elapsedMs < stepMs) return false;
    cycle.elapsedMs -= stepMs;
    if (cycle.phase === 'charge') {
      const cell = nextUnlit() as BoardCell;
      cycle.lit.add(cell);
      stageCell(step, 'light', hook, cycle, cell, pool);
    } else {
      const cell = pending.pop();
      if (cell) {
        const taken = Math.min(pointsOf(step, cell), pool.points);
        cycle.total += taken;
        pool.points -= taken;
        cycle.drained.add(cell);
        cycle.lit.delete(cell);
        stageCell(step, 'drain', hook, cycle, cell, pool);
      }
      if (pending.length === 0) {
        step.stage('finish', hook.cell.obj, undefined, cycle.total);
        hook.cell._hookStealCycle = undefined;
        return cycle.total > 0 && sendLoss(step, hook, cycle.total);
      }
    }
    cycle.phase = nextUnlit() ? 'charge' : 'drain';
  }
}

function advanceHook(step: HookStealStep, hook: Hook, elapsedMs: number, pool: Pool): boolean {
  const { cell, row, col, run } = hook;
  const shielded = step.protectedFromHooks;
  const begun = cell._hookStealCycle;
  if (begun && (shielded || begun.row !== row || begun.col !== col)) cancelCycle(step, cell, pool);
  if (cell._hookStealWaiting) return false;

  const usableMs = timeAfterPause(step, cell, elapsedMs);
  if (usableMs === null) return false;
  if (shielded) {
    pulseShield(step, cell, elapsedMs);
    return false;
  }
  cell._hookShieldElapsedMs = 0;

  if (run.length === 0) {
    if (!cell._hookStealCycle) return false;
    cancelCycle(step, cell, pool);
    cell._hookStealCooldownMs = 0;
    return false;
  }
  if (!cell._hookStealCycle) {
    if (pool.points <= 0) return false;
    cell._hookStealCycle = {
      row,
      col,
      phase: 'charge',
      lit: new Set(),
      drained: new Set(),
      elapsedMs: 0,
      total: 0,
    };
    step.stage('begin', cell.obj, undefined, 0);
  }
  const cycle = cell._hookStealCycle;
  cycle.elapsedMs += usableMs;
  return playCycle(step, hook, cycle, pool);
}

/**
 * Lets every hook on the board steal: it lights the cells below it one by one, drains them from the bottom up,
 * and sends the loss to the score. True when a loss was handed over in this step.
 */
export function advanceHookStealTimers(step: HookStealStep): boolean {
  const elapsedMs = step.delta * 1000;
  if (!step.active || !(elapsedMs > 0)) return false;
  let pool: Pool | null = null;
  let stole = false;
  for (let row = 0; row < step.rows; row++) {
    for (let col = 0; col < step.cols; col++) {
      const cell = step.grid[row][col];
      if (cell?.type !== step.hookType) continue;
      // Most boards have no hook, and need no look at the score.
      pool ??= { points: Math.max(0, Math.max(0, step.availableScore()) - reservedPoints(step)) };
      const run = runBelow(step, row, col);
      if (advanceHook(step, { cell, row, col, run }, elapsedMs, pool)) stole = true;
    }
  }
  return stole;
}
