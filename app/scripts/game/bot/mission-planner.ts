/*
 * Scores landings against the pending missions of one board. The planner filters the missions and
 * derives its large link goals when it is created, and its methods then share them with the board
 * it was given. A caller first gets a map of reserved slots for its candidate landings, then hands
 * that map back to score a landing. Links that a landing makes are credited on copies of the
 * missions, and the setup score uses the same crediting to tell a useful link from wasted blocks.
 */
import { blockIdToIndex } from '../../rules/block-table';
import { matchKind } from '../../rules/link-scoring';
import { cellKey } from '../blocks/anvil/cell';
import { normalizedRotation } from '../board/board-interaction';
import { isLinkingCell } from '../board/matching/match-rules';
import type { BlockType, Grid, GridPosition } from '../board/types';
import {
  highestPendingCascadeComboMission,
  registerMissionMatchProgress,
} from '../outcome/missions/mission-credit';
import type { Mission } from '../outcome/types';
import { normalizeMissionComboSize } from '../stage/mission-panel/mission-panel-labels';
import { boardWithPlacement, futureGroupSize, imaginedCell } from './imagined-board';
import { reachableLandingsOnBoard } from './landing-routes';
import { tripleCompletionTemplate } from './link-shapes';
import {
  adminBotActiveLargeLinkGoals,
  adminBotHasPendingSimpleGoal,
  adminBotLargeGoalMatches,
  adminBotPendingLargeLinkGoals,
  type BotPrediction,
  isPendingMission,
  type LargeLinkGoal,
  missionAsksFor,
} from './mission-goals';

/** Slots where one more block would meet a goal: by slot, then by the kind of block. */
export type LargeLinkReservations = ReadonlyMap<string, ReadonlyMap<string, readonly LargeLinkGoal[]>>;

/** A landing of the present piece, with what comes of it. */
export interface JudgedLanding extends GridPosition {
  /** What the piece is once it lies there. */
  type: BlockType;
  rotation: number;
  /**
   * With no matches in it, setupScore looks ahead to the next like block; with matches, it only
   * asks whether they were useful.
   */
  prediction: BotPrediction;
}

/** Judges landings by the missions. Good for one decision: it reads the missions once. */
export interface AdminBotMissionPlanner {
  readonly goals: readonly LargeLinkGoal[];
  reservations(landings: readonly GridPosition[]): LargeLinkReservations;
  /** Points for completing a large link, or for blocking the place that another block needs. */
  reservationScore(landing: JudgedLanding, reservations: LargeLinkReservations): number;
  /** Points for a place from which the next like block could complete a large link. */
  setupScore(landing: JudgedLanding): number;
  /** Points for what the missions gain. */
  missionScore(prediction: BotPrediction, type: BlockType): number;
}

/**
 * Taking a slot that only other blocks need costs more than completing a goal earns, so a plain
 * completion can't outweigh it.
 */
const RESERVED = { blocked: -14_000, served: 9800, kept: 3600 } as const;

const WASTED_BLOCKS = -6800;
const NEXT_DOUBLE = 6200;
const NEXT_PAIR = 750;
/**
 * A V of 6 cells for a goal that names its block gives 8200 + 1800 + 250 * 2 + 900 = 11400.
 */
const NEXT_TRIPLE = { score: 8200, vBonus: 1800, sidewaysBonus: 400, perFurtherCell: 250 } as const;
const ASKED_TYPE_BONUS = 900;
/** Blocks that a simple link could use are worth less as a setup. */
const SIMPLE_GOAL_SHARE = 0.4;

/**
 * Multiplied by the progress gained: a block mission that goes from 1 to 2 of 2 earns 5200, and
 * MISSION_DONE on top makes 6700.
 */
const PER_POINT = { ofBlockMission: 5200, ofOtherMission: 3800 } as const;
const MISSION_DONE = 1500;
/**
 * The first two links are in the base score: a normalized combo size of 4 gives 7200 + 600 * 2 =
 * 8400.
 */
const COMBO = { score: 7200, perFurtherLink: 600 } as const;
const WITHOUT_LINK = { typeAskedFor: 520, comboAskedFor: 80 } as const;

/** Like blocks that are turned alike have the same key. */
export const adminBotTypeRotationKey = (type: BlockType | string, _rotation?: number): string =>
  `${blockIdToIndex(type)}:${normalizedRotation({ _rotation })}`;

/**
 * Together with BOTH_PLAYERS this leaves out who a mission is assigned to, so the score counts
 * progress for either player.
 */
const anyoneMayServe = (): boolean => true;
const BOTH_PLAYERS = [0, 1];

/** What the next like block would be worth in this place. */
function nextBlockScore(
  goal: LargeLinkGoal,
  board: Grid,
  { row, col }: GridPosition,
  type: BlockType,
  rotation: number,
): number {
  const size = futureGroupSize(board, row, col, type, rotation);
  const bonus = goal.missionType === undefined ? 0 : ASKED_TYPE_BONUS;
  // A double needs exactly 3 cells, so a group of 4 or more falls through to 0 here. A pair gets a
  // little, as it is still one block short.
  if (goal.size === 3) {
    if (size === 3) return NEXT_DOUBLE + bonus;
    return size === 2 ? NEXT_PAIR + bonus : 0;
  }
  // Size alone isn't enough for a triple: without a template the group scores nothing, in line
  // with how adminBotPredictionForStrategy drops such links.
  const shape = size >= 4 ? tripleCompletionTemplate(board, row, col, type, rotation) : null;
  if (!shape) return 0;
  const shapeBonus = shape === 'V' ? NEXT_TRIPLE.vBonus : NEXT_TRIPLE.sidewaysBonus;
  // The extra for size stops at 7 cells, where it reaches 750.
  return NEXT_TRIPLE.score + shapeBonus + NEXT_TRIPLE.perFurtherCell * Math.min(3, size - 4) + bonus;
}

/** The goals that a block of this kind would meet in this place. */
function goalsMetAt(
  goals: readonly LargeLinkGoal[],
  board: Grid,
  { row, col }: GridPosition,
  type: BlockType,
  rotation: number,
): LargeLinkGoal[] {
  const size = futureGroupSize(board, row, col, type, rotation);
  if (size < 3) return [];
  // The shape is only looked up from 4 cells on, and only goals of size 4 depend on it.
  const hasShape = size >= 4 && tripleCompletionTemplate(board, row, col, type, rotation) !== null;
  return goals.filter(
    (goal) => adminBotLargeGoalMatches(goal, { size, type }) && (goal.size === 3 || hasShape),
  );
}

export function createAdminBotMissionPlanner(
  board: Grid,
  missions: readonly Mission[],
): AdminBotMissionPlanner {
  // The board is kept too, so the landings passed to the methods below must belong to this same
  // board.
  const pending = missions.filter(isPendingMission);
  const goals = adminBotActiveLargeLinkGoals(pending);

  /** The kinds of block that lie on the board or are asked for. */
  function knownBlocks(): Map<string, { type: BlockType; rotation: number }> {
    const blocks = new Map<string, { type: BlockType; rotation: number }>();
    const add = (type: BlockType, rotation: number) => {
      const key = adminBotTypeRotationKey(type, rotation);
      if (!blocks.has(key)) blocks.set(key, { type, rotation });
    };
    for (const cell of board.flat()) {
      if (isLinkingCell(cell)) add(cell.type as BlockType, normalizedRotation(cell));
    }
    // A block that a goal names is added with rotation 0 even if none lies on the board, or if
    // those there are turned otherwise.
    for (const { missionType } of goals) if (missionType !== undefined) add(missionType, 0);
    return blocks;
  }

  function missionScore({ matches }: BotPrediction, type: BlockType): number {
    if (pending.length === 0) return 0;
    // Small scores for a landing without links, at most 520 + 80 = 600, so that they hardly weigh
    // against real progress.
    if (matches.length === 0) {
      const isTypeAskedFor = pending.some((mission) => missionAsksFor(mission, type));
      const isComboAskedFor = pending.some(({ kind }) => kind === 'combo');
      return (
        (isTypeAskedFor ? WITHOUT_LINK.typeAskedFor : 0) + (isComboAskedFor ? WITHOUT_LINK.comboAskedFor : 0)
      );
    }

    // Crediting writes to the missions it gets, so it works on copies. Otherwise judging a landing
    // would advance the real missions.
    const copies = pending.map((mission) => ({ ...mission }));
    const progress = new Map(copies.map((mission) => [mission, mission.completed]));
    let score = 0;
    const creditProgress = (mission: Mission) => {
      // Only the difference since the last report counts, so a mission that several links serve
      // isn't paid twice for the same progress. The map is keyed by the copies themselves.
      const gained = mission.completed - (progress.get(mission) as number);
      progress.set(mission, mission.completed);
      score += gained * (mission.kind === 'block' ? PER_POINT.ofBlockMission : PER_POINT.ofOtherMission);
      if (mission.completed >= mission.count) score += MISSION_DONE;
    };
    for (const { size, type: blockTypeIdx } of matches) {
      registerMissionMatchProgress({
        missions: copies,
        size,
        blockTypeIdx,
        coopOwnerIndexes: BOTH_PLAYERS,
        matchKind,
        blockIdToIndex,
        assigneeAllowsOwner: anyoneMayServe,
        onProgress: creditProgress,
      });
    }
    // The links in the prediction are the combo, so those filtered out beforehand don't lengthen
    // it. One mission at most is paid for here.
    const combo = highestPendingCascadeComboMission({
      missions: copies,
      comboCount: matches.length,
      normalizeComboSize: normalizeMissionComboSize,
      assigneeAllowsOwner: anyoneMayServe,
    });
    if (!combo) return score;
    return score + COMBO.score + COMBO.perFurtherLink * (normalizeMissionComboSize(combo.comboSize) - 2);
  }

  return {
    goals,
    missionScore,

    reservations(landings) {
      const reservations = new Map<string, Map<string, LargeLinkGoal[]>>();
      if (goals.length === 0) return reservations;
      const blocks = knownBlocks();
      for (const landing of landings) {
        const accepted = new Map<string, LargeLinkGoal[]>();
        for (const [key, { type, rotation }] of blocks) {
          const met = goalsMetAt(goals, board, landing, type, rotation);
          if (met.length > 0) accepted.set(key, met);
        }
        // Slots that meet no goal stay out of the map: reservationScore reads a missing slot as
        // free, but a slot without the piece's key as blocked.
        if (accepted.size > 0) reservations.set(cellKey(landing.row, landing.col), accepted);
      }
      return reservations;
    },

    reservationScore({ row, col, type, rotation, prediction }, reservations) {
      const accepted = reservations.get(cellKey(row, col));
      if (!accepted) return 0;
      const served = accepted.get(adminBotTypeRotationKey(type, rotation));
      if (!served) return RESERVED.blocked;
      // The slot suits this block, yet the full score also needs a predicted link that meets one
      // of its goals; otherwise the landing only counts as kept.
      const isMet = prediction.matches.some((match) =>
        served.some((goal) => adminBotLargeGoalMatches(goal, match)),
      );
      return isMet ? RESERVED.served : RESERVED.kept;
    },

    setupScore({ row, col, type, rotation, prediction }) {
      if (!isLinkingCell(imaginedCell(type, rotation))) return 0;
      const served = adminBotPendingLargeLinkGoals(goals, type);
      if (served.length === 0) return 0;
      const { matches } = prediction;
      if (matches.length > 0) {
        // Any gain in missions makes the links useful. The small scores for landings without links
        // can't slip in, since there are matches here.
        const isUseful =
          matches.some((match) => served.some((goal) => adminBotLargeGoalMatches(goal, match))) ||
          missionScore(prediction, type) > 0;
        return isUseful ? 0 : WASTED_BLOCKS;
      }

      // An occupied slot, or a row outside the grid, can't hold the setup.
      if (board[row]?.[col] !== null) return 0;
      const after = boardWithPlacement(board, row, col, type, rotation);
      let best = 0;
      // The next block is taken to be alike in type and rotation and is routed from the column
      // where this one landed. The best single landing and goal counts, not the sum.
      for (const landing of reachableLandingsOnBoard(after, 0, col)) {
        for (const goal of served) {
          best = Math.max(best, nextBlockScore(goal, after, landing, type, rotation));
        }
      }
      // A coming double for a named block, 6200 + 900 = 7100, shrinks to 2840 while a simple link
      // is still wanted.
      return best * (adminBotHasPendingSimpleGoal(pending, type) ? SIMPLE_GOAL_SHARE : 1);
    },
  };
}
