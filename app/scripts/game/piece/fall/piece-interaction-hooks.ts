/*
 * Refreshes one shared record per frame and passes it to the hook timers, which call back for
 * score, shield, views and theft. The tuning values are set once; grid, width, time and flags
 * change with each step. Because the record is reused, nothing may keep it as a snapshot.
 */
import { BLOCK_DEFS, HOOK_TYPE } from '../../../rules/block-table';
import {
  BOARD_ROWS,
  HOOK_STEAL_CHARGE_MS,
  HOOK_STEAL_COOLDOWN_MS,
  HOOK_STEAL_DRAIN_MS,
} from '../../../rules/board-tuning';
import { advanceHookStealTimers } from '../../blocks/hook-steal';
import type { HookStealStep, PieceInteractionPorts } from './piece-interaction-types';

export type HookStealPorts = Pick<
  PieceInteractionPorts,
  | '_boardDimensions'
  | '_boardLevelState'
  | '_cardState'
  | '_gameBoard'
  | '_hudAwards'
  | '_levelCompletionState'
  | '_pulseHookShield'
  | '_runMode'
  | '_runProgress'
  | '_stageHookSteal'
  | 'cellPos'
>;

/** One step of every hook on the board, on the score that no other theft has taken. */
export function createHookStealUpdate(api: HookStealPorts): (delta?: number) => boolean {
  // One record for all frames.
  const step: HookStealStep = {
    grid: api._gameBoard.grid,
    rows: BOARD_ROWS,
    cols: 0,
    delta: 0,
    active: false,
    protectedFromHooks: false,
    hookType: HOOK_TYPE,
    chargeMs: HOOK_STEAL_CHARGE_MS,
    drainMs: HOOK_STEAL_DRAIN_MS,
    cooldownMs: HOOK_STEAL_COOLDOWN_MS,
    // Points already promised to pending thefts are taken off first: a score of 1000 with 1000
    // pending leaves 0, and the result does not drop below that.
    availableScore: () => Math.max(0, api._runProgress.score - api._hudAwards.pendingHookStealPoints),
    // A cell without a type, or with one that has no definition, is worth 0.
    pointsForCell: ({ type }) => BLOCK_DEFS[type ?? -1]?.points ?? 0,
    cellPos: (row, col) => api.cellPos(row, col),
    pulseShield: (hook) => api._pulseHookShield(hook),
    stage(kind, hook, target, points) {
      api._stageHookSteal(kind, hook, target, points);
      api._hudAwards.stageHookSteal(kind, hook, points);
    },
    steal: (points, x, y, hook, done) => api._hudAwards.showHookSteal(points, x, y, hook, done),
  };

  return (delta = 0) => {
    const { running, paused } = api._runMode;
    step.grid = api._gameBoard.grid;
    step.cols = api._boardDimensions.cols;
    step.delta = delta;
    // A frozen level timer stops the hooks just as a pause does.
    step.active = running && !paused && !api._levelCompletionState.timerFrozen;
    step.protectedFromHooks = api._boardLevelState.hookShieldActive || api._cardState.hookShieldCount > 0;
    return advanceHookStealTimers(step);
  };
}
