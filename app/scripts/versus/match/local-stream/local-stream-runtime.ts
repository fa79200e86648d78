/*
 * Wires the board, intel and rank samplers to one `readState` callback. A capture asks it for the
 * run at the moment of the call, passes the run through a function from `./projections` and hands
 * the outcome to the snapshot object that does the work. The parts lean on one another in one
 * direction: the board's activity feeds the bot summary, and intel's capture and effect normalizer
 * feed the rank domain, so board is built first and rank last.
 */
import type { BoardFrame } from '../../stream/board-frame';
import { resolveVersusLocalBoardActivity } from '../../stream/capture/board-activity';
import {
  createVersusBoardSnapshot,
  type VersusBoardSnapshot,
  type VersusBoardSnapshotDeps,
} from '../../stream/capture/board-snapshot';
import {
  createVersusIntelSnapshot,
  type VersusIntelSnapshot,
  type VersusIntelSnapshotDeps,
} from '../../stream/capture/intel-snapshot';
import type { AttackEffect, BotSummary, IntelPayload } from '../../stream/intel-types';
import {
  createVersusRankRuntimeDomain,
  type VersusRankRuntimeDeps,
  type VersusRankRuntimeDomain,
} from '../../stream/rank-runtime';
import type { LiveRun } from './live-run';
import { activityState, attackEffects, boardState, intelState, rankState, summaryState } from './projections';

export interface VersusLocalBoardRuntime extends Pick<VersusBoardSnapshot, 'spriteId' | 'reset'> {
  readonly snapshot: VersusBoardSnapshot;
  /** What the player is busy with: one of the board activities. */
  activity(): number;
  /** Null outside a versus run. */
  capture(now: number): BoardFrame | null;
}

export interface VersusLocalIntelRuntime extends Pick<VersusIntelSnapshot, 'normalize' | 'normalizeEffects'> {
  /** Null outside a versus run, as is the summary. */
  capture(): IntelPayload | null;
  botSummary(): BotSummary | null;
  attackEffects(): AttackEffect[];
}

/** Samples the local game for the rivals, so that frame, intel and rank tell of the same run. */
export interface VersusLocalStreamRuntime {
  readonly board: VersusLocalBoardRuntime;
  readonly intel: VersusLocalIntelRuntime;
  readonly rank: VersusRankRuntimeDomain;
}

export interface VersusLocalStreamDeps {
  boardSnapshotDeps: VersusBoardSnapshotDeps;
  intelSnapshotDeps: VersusIntelSnapshotDeps;
  /**
   * `createVersusLocalStreamRuntime` fills in the five omitted members itself, which ties rank to
   * the same run and the same intel as the other two parts.
   */
  rankDeps: Omit<
    VersusRankRuntimeDeps,
    'rankState' | 'captureIntel' | 'challenge' | 'isVersus' | 'normalizeEffects'
  >;
  /** Called for each capture and never before: the runtime is older than the game's sessions. */
  readState(): LiveRun;
}

function createVersusLocalBoardRuntime(
  snapshotDeps: VersusBoardSnapshotDeps,
  readState: () => LiveRun,
): VersusLocalBoardRuntime {
  const snapshot = createVersusBoardSnapshot(snapshotDeps);
  const activity = () => resolveVersusLocalBoardActivity(activityState(readState()));
  // `spriteId` and `reset` are handed on as bare references, so they must not rely on `snapshot`
  // being their `this`.
  return Object.freeze({
    snapshot,
    activity,
    capture: (now: number) => snapshot.capture(now, boardState(readState(), activity())),
    spriteId: snapshot.spriteId,
    reset: snapshot.reset,
  });
}

function createVersusLocalIntelRuntime(
  snapshotDeps: VersusIntelSnapshotDeps,
  readState: () => LiveRun,
  boardActivity: () => number,
): VersusLocalIntelRuntime {
  const snapshot = createVersusIntelSnapshot(snapshotDeps);
  return Object.freeze({
    capture: () => snapshot.capture(intelState(readState())),
    // The activity comes from the board runtime, so the summary and the board frame classify the
    // player by one rule.
    botSummary: () => snapshot.botSummary(summaryState(readState(), boardActivity())),
    normalize: snapshot.normalize,
    normalizeEffects: snapshot.normalizeEffects,
    attackEffects: () => attackEffects(readState()),
  });
}

export function createVersusLocalStreamRuntime(deps: VersusLocalStreamDeps): VersusLocalStreamRuntime {
  const { readState } = deps;
  const board = createVersusLocalBoardRuntime(deps.boardSnapshotDeps, readState);
  const intel = createVersusLocalIntelRuntime(deps.intelSnapshotDeps, readState, board.activity);
  // The spread comes first, so the members below win even if `rankDeps` carries the same names at
  // run time.
  const rank = createVersusRankRuntimeDomain({
    ...deps.rankDeps,
    rankState: () => rankState(readState()),
    captureIntel: intel.capture,
    normalizeEffects: intel.normalizeEffects,
    // Passed as functions because the challenge and the mode can change during the life of this
    // runtime; a value read here would go stale.
    challenge: () => readState().challenge,
    isVersus: () => readState().mode.versus,
  });
  return Object.freeze({ board, intel, rank });
}
