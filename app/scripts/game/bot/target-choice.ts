/*
 * Decides where the bot's falling piece is to land, by scoring each landing that can be reached.
 * `chooseAdminBotTarget` finds the landings, simulates the piece on each and adds up what
 * neighbours, missions, patterns, cascades, height and travel are worth. Deadly landings drop out
 * unless there is nothing else, and for levels that look ahead the best few are scored again with
 * the pieces to come. The level's skill then picks from the ranking. `adminBotFastDropStartRow`
 * settles separately from which row the piece may drop fast.
 */
import { SKULL_TYPE } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import type { BlockType, Grid } from '../board/types';
import type { BotLevel } from '../engine/types';
import type { Mission } from '../outcome/types';
import type { FallingPiece } from '../piece/types';
import { type BotSimulationResult, simulatePlacementOnBoard } from './board-simulation';
import { type BotSkill, botSkill, selectBotChoice } from './bot-skills';
import type { DemoBoardEvaluation } from './demo-board-evaluation';
import { adminBotEffectiveType, adminBotJokerTargetType } from './effective-type';
import { maySlideOntoSkull } from './ice-risk';
import { imaginedCell } from './imagined-board';
import { type BotLanding, reachableLandingsOnBoard } from './landing-routes';
import { largePatternScore } from './link-shapes';
import { adminBotLookaheadScore, WASTED_LINK_COST } from './lookahead';
import { adminBotPredictionForStrategy, type BotPrediction } from './mission-goals';
import { createAdminBotMissionPlanner } from './mission-planner';
import { asPassedBy, savesForCascade, type WaryView, waryScore, withoutItemAt } from './wary-judgement';

/** How many of the best landings are judged by the pieces to come as well. */
export const ADMIN_BOT_LOOKAHEAD_ROOT_WIDTH = 4;

/** What the bot knows when it decides where a piece lands. */
export interface BotView {
  current: Pick<FallingPiece, 'type' | 'row' | 'col' | '_rotation' | 'mysteryTargetType'> | null;
  grid: Grid;
  missions: readonly Mission[];
  level: BotLevel;
  /** The visible pieces to come, the next one first. */
  upcomingChoices(limit: number): readonly { type: BlockType }[];
  /** From 0 to 1; 0 without a rival. */
  opponentPressure: number;
  /** How far the piece falls between two sideways steps. */
  rowsPerStep: number;
  evaluation: Pick<DemoBoardEvaluation, 'matchPlan' | 'neighborScore'>;
  random?(): number;
}

/** Where the piece is to land. The scores stay for whoever wants to know why. */
export interface BotChoice {
  col: number;
  row: number;
  landing: BotLanding;
  /** Like blocks in line with the landing. */
  links: number;
  score: number;
  missionScore: number;
  reservationScore: number;
  setupScore: number;
  patternScore: number;
  patternProgress: number;
  lookaheadScore?: number;
  prediction: BotPrediction;
}

/** The piece can't land anywhere: it stays in its column. */
export interface NoLandingChoice {
  col: number;
  links: 0;
  row?: undefined;
  landing?: undefined;
}

/**
 * Serves as a score and as a limit: `isSafe` asks for more than this, so ordinary sums have to
 * stay far above it.
 */
const DEADLY_SCORE = -1_000_000;
const PATTERN_SHARE = 0.42;
const PROGRESS_SHARE = 0.9;
const LOOKAHEAD_SHARE = 0.55;
const PRESSURE = { perLink: 1100, perFurtherWave: 900, setupShare: 0.22 } as const;
const PER_CELL_OF_FURTHER_LINKS = 210;
const PER_FURTHER_WAVE = 360;
const PER_COLUMN_AWAY = 3;
const PER_SIDEWAYS_STEP = 6;
const IDLE_SKULL_COST = 620;

/** Landing close to the top is dangerous. */
function heightPenalty(row: number): number {
  // Row 0 is the top. Rows 0 and 1 cost 12,000, rows 2 and 3 cost 1800, and from row 4 on height
  // costs nothing.
  if (row <= 1) return 12_000;
  return row <= 3 ? 1800 : 0;
}

interface Candidate {
  choice: BotChoice;
  /** The board after the landing. */
  board: Grid;
}

const isSafe = ({ choice }: Candidate): boolean => choice.score > DEADLY_SCORE;
const bestFirst = (a: Candidate, b: Candidate): number => b.choice.score - a.choice.score;

/** What the cascade is worth beyond the missions. */
function cascadeScore({ matches, waves }: BotPrediction, simulated: BotSimulationResult, pressure: number) {
  const furtherWaves = Math.max(0, waves - 1);
  const furtherCells = matches.slice(1).reduce((cells, { size }) => cells + size, 0);
  // With pressure 0.5 and two links in two waves, the second of 4 cells, this gives 0.5 × (2200 +
  // 900) + 210 × 4 + 360 = 2750. Links that the simulation found but the prediction left out are
  // charged as wasted.
  return (
    pressure * (PRESSURE.perLink * matches.length + PRESSURE.perFurtherWave * furtherWaves) -
    WASTED_LINK_COST * (simulated.matches.length - matches.length) +
    PER_CELL_OF_FURTHER_LINKS * furtherCells +
    PER_FURTHER_WAVE * furtherWaves
  );
}

/** Decides once for every piece where it is to land. Null without a piece. */
export function chooseAdminBotTarget(view: BotView): BotChoice | NoLandingChoice | null {
  const { current, grid, level, opponentPressure: pressure, evaluation } = view;
  if (!current) return null;
  const { lookaheadDepth, wary } = botSkill(level);
  // `way` is for finding routes and for the wary judgement. The missions, patterns and simulated
  // landings start from the real `grid`.
  const way = wary ? asPassedBy(current.type, grid) : grid;
  const landings = reachableLandingsOnBoard(way, current.row, current.col);
  if (landings.length === 0) return { col: current.col, links: 0 };

  const upcoming = view.upcomingChoices(lookaheadDepth).map(({ type }) => type);
  const planner = createAdminBotMissionPlanner(grid, view.missions);
  // Worked out once from all landings, so that each candidate is measured against the same
  // reservations.
  const reservations = planner.reservations(landings);
  // The value before the piece lands. Without it, a pattern that was already there would count as
  // progress of every landing.
  const patternBefore = largePatternScore(grid, upcoming, planner.goals);
  const rotation = current._rotation ?? 0;
  const waryView: WaryView = {
    grid: way,
    start: current,
    rowsPerStep: view.rowsPerStep,
    nextType: upcoming[0],
    savesForCascade: savesForCascade(grid, view.missions),
  };

  function judge(landing: BotLanding): Candidate {
    const { row, col, horizontalMoves } = landing;
    // TypeScript doesn't carry the null check above into a hoisted function, hence the `!` on
    // `current`.
    const base = evaluation.neighborScore(row, col, current!.type, rotation);
    // A joker takes its type from its surroundings, so the type has to be settled for each landing
    // anew and can't be moved out of `judge`.
    const type = adminBotEffectiveType(current, () =>
      adminBotJokerTargetType(grid, row, col, evaluation.matchPlan),
    );
    const before = wary ? withoutItemAt(grid, landing) : grid;
    const simulated = simulatePlacementOnBoard(before, row, col, type, rotation);
    const prediction = adminBotPredictionForStrategy(simulated, planner.goals);
    const judged = { row, col, type, rotation, prediction };

    const missionScore = planner.missionScore(prediction, type);
    const reservationScore = planner.reservationScore(judged, reservations);
    const setupScore = planner.setupScore(judged);
    const patternScore = simulated.lethal ? 0 : largePatternScore(simulated.board, upcoming, planner.goals);
    const patternProgress = Math.max(0, patternScore - patternBefore);

    // A pattern that grows from 100 to 150 adds 0.42 × 150 + 0.9 × 50 = 108. Pressure takes away
    // up to 22% of a positive setup score but leaves a negative one as it is. Three columns away
    // in three steps costs 9 + 18 = 27.
    let score =
      base.score +
      missionScore +
      reservationScore +
      setupScore +
      PATTERN_SHARE * patternScore +
      PROGRESS_SHARE * patternProgress +
      cascadeScore(prediction, simulated, pressure) -
      PRESSURE.setupShare * pressure * Math.max(0, setupScore) -
      PER_COLUMN_AWAY * Math.abs(col - current!.col) -
      PER_SIDEWAYS_STEP * horizontalMoves -
      // A wary bot goes up for a link: that leaves nothing there.
      (wary && simulated.waves > 0 ? 0 : heightPenalty(row));
    if (wary) score = waryScore(score, landing, simulated, waryView);
    const slidesToDeath = maySlideOntoSkull(grid, row, col, imaginedCell(type, rotation));
    // Has to come after all the additions and after `waryScore`: it replaces the sum, so no bonus
    // can outweigh death.
    if (prediction.lethal || base.lethal || slidesToDeath) score = DEADLY_SCORE;
    // Comes even after the deadly score. That keeps the landing below the limit, and where all
    // landings are deadly, one that links the skull still ranks first.
    if (current!.type === SKULL_TYPE && prediction.matches.length === 0) score -= IDLE_SKULL_COST;

    const choice: BotChoice = {
      col,
      row,
      landing,
      links: base.links,
      score,
      missionScore,
      reservationScore,
      setupScore,
      patternScore,
      patternProgress,
      prediction,
    };
    return { choice, board: simulated.board };
  }

  const candidates = landings.map(judge);
  const safe = candidates.filter(isSafe);
  if (lookaheadDepth > 1) {
    // The sort works on a copy, but the choices are shared objects: the score raised here is the
    // one that `ranked` reads below. A score of 1000 with a lookahead of 400 becomes 1220.
    for (const { choice, board } of [...safe].sort(bestFirst).slice(0, ADMIN_BOT_LOOKAHEAD_ROOT_WIDTH)) {
      choice.lookaheadScore = adminBotLookaheadScore(board, choice.col, upcoming, planner);
      choice.score += LOOKAHEAD_SHARE * choice.lookaheadScore;
    }
  }

  const distance = ({ col }: BotChoice) => Math.abs(col - current.col);
  const ranked = (safe.length > 0 ? safe : candidates)
    .map(({ choice }) => choice)
    .sort((a, b) => b.score - a.score || b.row - a.row || distance(a) - distance(b));
  // Chance has a say only among landings that are not deadly. Otherwise the first of the ranking
  // is taken without a draw.
  const picked = safe.length > 0 ? selectBotChoice(ranked, level, view.random) : ranked[0];
  return picked ?? null;
}

/** The row from which the piece falls fast, Infinity for never. */
export function adminBotFastDropStartRow(
  choice: { row?: number } | null,
  { fastDropStartFraction, fastDropChance }: Pick<BotSkill, 'fastDropStartFraction' | 'fastDropChance'>,
  rows = BOARD_ROWS,
  randomValue = Math.random(),
): number {
  const threshold = Math.ceil(rows * fastDropStartFraction);
  // A choice without a row counts as -1, which is above any threshold, so a piece that can't land
  // is not dropped fast.
  const isLowEnough = (choice?.row ?? -1) > threshold;
  return isLowEnough && randomValue < fastDropChance ? threshold : Infinity;
}
