import type { BlockType, Grid } from '../board/types';
import { type BotSimulationResult, simulatePlacementOnBoard } from './board-simulation';
import { reachableLandingsOnBoard } from './landing-routes';
import { largePatternScore } from './link-shapes';
import {
  adminBotLargeGoalMatches,
  adminBotPendingLargeLinkGoals,
  adminBotPredictionForStrategy,
} from './mission-goals';
import type { AdminBotMissionPlanner } from './mission-planner';

/** Boards that are kept after each piece to come. */
export const ADMIN_BOT_LOOKAHEAD_BEAM_WIDTH = 8;

/** What a link costs that wastes the blocks of a triple link. */
export const WASTED_LINK_COST = 9000;
const MISSION_SHARE = 2.2;
const GOAL_SCORES = { 3: 6500, 4: 9000 } as const;
const PER_SIDEWAYS_STEP = 4;

/** Landing close to the top is dangerous. */
function heightPenalty(row: number): number {
  if (row <= 1) return 6000;
  return row <= 3 ? 900 : 0;
}

interface FutureBoard {
  board: Grid;
  /** Where the last piece landed: the next one is looked for from there. */
  col: number;
  earned: number;
  score: number;
}

/** What the missions gain by a landing to come. */
export function adminBotStrategicMatchReward(
  simulation: BotSimulationResult,
  type: BlockType,
  planner: Pick<AdminBotMissionPlanner, 'goals' | 'missionScore'>,
): number {
  if (simulation.matches.length === 0) return 0;
  const prediction = adminBotPredictionForStrategy(simulation, planner.goals);
  const wasted = simulation.matches.length - prediction.matches.length;
  let reward = MISSION_SHARE * planner.missionScore(prediction, type) - WASTED_LINK_COST * wasted;
  for (const goal of adminBotPendingLargeLinkGoals(planner.goals, type)) {
    const isMet = prediction.matches.some((match) => adminBotLargeGoalMatches(goal, match));
    if (isMet) reward += GOAL_SCORES[goal.size];
  }
  return reward;
}

/** How well the known pieces to come could go on from this board. */
export function adminBotLookaheadScore(
  board: Grid,
  startCol: number,
  upcoming: readonly BlockType[],
  planner: Pick<AdminBotMissionPlanner, 'goals' | 'missionScore'>,
): number {
  if (upcoming.length === 0) return 0;
  const { goals } = planner;
  const score = largePatternScore(board, upcoming, goals);
  let beam: FutureBoard[] = [{ board, col: startCol, earned: 0, score }];
  for (const [index, type] of upcoming.entries()) {
    const remaining = upcoming.slice(index + 1);
    const next: FutureBoard[] = [];
    for (const state of beam) {
      for (const { row, col, horizontalMoves } of reachableLandingsOnBoard(state.board, 0, state.col)) {
        const simulation = simulatePlacementOnBoard(state.board, row, col, type);
        if (simulation.lethal) continue;
        const earned = state.earned + adminBotStrategicMatchReward(simulation, type, planner);
        const score =
          earned +
          largePatternScore(simulation.board, remaining, goals) -
          heightPenalty(row) -
          PER_SIDEWAYS_STEP * horizontalMoves;
        next.push({ board: simulation.board, col, earned, score });
      }
    }
    if (next.length === 0) break;
    beam = next.sort((a, b) => b.score - a.score).slice(0, ADMIN_BOT_LOOKAHEAD_BEAM_WIDTH);
  }
  return Math.max(0, beam[0]!.score);
}
