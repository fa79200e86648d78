import { BOMB_TYPE, JOKER_TYPE, SKULL_TYPE } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { isSkullLethalVictim } from '../blocks/skull/lethality';
import { normalizedRotation } from '../board/board-interaction';
import type { BlockType, BoardCell, Grid } from '../board/types';
import { virtualLandingRow } from './landing-routes';
import { countLikeRuns, DIRECTIONS } from './like-runs';

export interface DemoBoardEvaluationDeps {
  getGrid(): Grid;
  isMatchableCell(row: number, col: number): boolean;
  random?(): number;
}

export interface LandingMatchPlan {
  /** Cells of the link, the landing block included; 1 when it links with nothing. */
  groupSize: number;
  /** In how many directions it finds like cells. */
  matchedDirections: number;
}

export interface LandingScore {
  score: number;
  /** Like cells that it links with. */
  links: number;
  /** The block would come to rest on a skull that kills it. */
  lethal: boolean;
  groupSize?: number;
}

/** A quick look at a landing on the live board. Every bot begins its judgement with it. */
export interface DemoBoardEvaluation {
  /** Where a block that drops straight down this column comes to rest, −1 for nowhere. */
  landingRowForCol(col: number): number;
  matchPlan(row: number, col: number, type: BlockType, rotation?: number): LandingMatchPlan;
  /** Points for like cells with one empty slot between: the next block there would join them. */
  setupPotential(row: number, col: number, type: BlockType, rotation?: number): number;
  /** Infinity when there is no such cell. */
  nearestTypeDistance(row: number, col: number, type: BlockType): number;
  neighborScore(row: number, col: number, type: BlockType, rotation?: number): LandingScore;
}

const NO_LANDING_SCORE = -10_000;
const DEADLY_SCORE = -100_000;

const LINK_SCORES: Readonly<Record<number, number>> = { 1: 0, 2: 260, 3: 760 };
const LARGE_LINK = { size: 4, score: 1450, perFurtherCell: 240 };
const PER_FURTHER_DIRECTION = 210;
const PER_GAP = 34;
const PER_ROW_OF_HEIGHT = 4;
const PER_COLUMN_OFF_CENTRE = 2;
/** Keeps landings that are equally good from always going to the same side. */
const JITTER = 9;

/** What it is worth to land close to a like cell, with the loss for each further cell of distance. */
const NEAR = { like: [42, 7], bomb: [260, 42], skull: [180, 30] } as const;

const nearness = ([worth, loss]: readonly [number, number], distance: number): number =>
  Math.max(0, worth - loss * distance);

const linkScore = (size: number): number =>
  LINK_SCORES[size] ?? LARGE_LINK.score + LARGE_LINK.perFurtherCell * (size - LARGE_LINK.size);

/** A joker has no symbol of its own. */
const hasSymbol = (type: BlockType): boolean => type >= 0 && type !== JOKER_TYPE;

export function createDemoBoardEvaluation(deps: DemoBoardEvaluationDeps): DemoBoardEvaluation {
  const { getGrid, isMatchableCell, random = Math.random } = deps;

  const isLike = (row: number, col: number, type: BlockType, rotation: number): boolean => {
    const cell = getGrid()[row]?.[col];
    return cell?.type === type && isMatchableCell(row, col) && normalizedRotation(cell) === rotation;
  };

  function matchPlan(row: number, col: number, type: BlockType, _rotation = 0): LandingMatchPlan {
    if (row < 0 || !hasSymbol(type)) return { groupSize: 1, matchedDirections: 0 };
    const rotation = normalizedRotation({ _rotation });
    const { cells, directions } = countLikeRuns(row, col, (r, c) => isLike(r, c, type, rotation));
    return { groupSize: 1 + cells, matchedDirections: directions };
  }

  function setupPotential(row: number, col: number, type: BlockType, _rotation = 0): number {
    if (!hasSymbol(type)) return 0;
    const rotation = normalizedRotation({ _rotation });
    const gaps = DIRECTIONS.filter(
      ([down, right]) =>
        !getGrid()[row + down]?.[col + right] && isLike(row + 2 * down, col + 2 * right, type, rotation),
    );
    return PER_GAP * gaps.length;
  }

  function nearestTypeDistance(row: number, col: number, type: BlockType): number {
    let nearest = Infinity;
    getGrid().forEach((cells, r) => {
      cells.forEach((cell, c) => {
        if (cell?.type !== type || !isMatchableCell(r, c)) return;
        nearest = Math.min(nearest, Math.abs(row - r) + Math.abs(col - c));
      });
    });
    return nearest;
  }

  function neighborScore(row: number, col: number, type: BlockType, _rotation = 0): LandingScore {
    if (row < 0 || type === undefined) return { score: NO_LANDING_SCORE, links: 0, lethal: false };
    const grid = getGrid();
    const below = grid[row + 1]?.[col];
    if (below?.type === SKULL_TYPE && isSkullLethalVictim({ type, _rotation } as BoardCell, below)) {
      return { score: DEADLY_SCORE, links: 0, lethal: true };
    }

    const { groupSize, matchedDirections } = matchPlan(row, col, type, _rotation);
    const distance = nearestTypeDistance(row, col, type);
    let score = linkScore(groupSize);
    score += PER_FURTHER_DIRECTION * Math.max(0, matchedDirections - 1);
    score += setupPotential(row, col, type, _rotation);
    score += nearness(NEAR.like, distance);
    if (type === BOMB_TYPE) score += nearness(NEAR.bomb, distance);
    if (type === SKULL_TYPE) score += nearness(NEAR.skull, distance);
    score -= PER_ROW_OF_HEIGHT * (BOARD_ROWS - row);
    score -= PER_COLUMN_OFF_CENTRE * Math.abs(col - Math.floor((grid[0]?.length ?? 0) / 2));
    score += JITTER * random();
    return { score, links: groupSize - 1, lethal: false, groupSize };
  }

  return {
    landingRowForCol: (col) => virtualLandingRow(getGrid(), col),
    matchPlan,
    setupPotential,
    nearestTypeDistance,
    neighborScore,
  };
}
