/*
 * Estimates how much the blocks already on a board shorten a fall, and turns that into the speed a
 * player feels. Each cell gets a weight, each column a reduction in rows, and the columns are
 * averaged into metrics. The felt speed is then worked out from these metrics and the chosen
 * speed, through milliseconds per row.
 */
import {
  clampFallSpeedValue,
  fallMsToSpeedValue,
  fallSpeedValueToFallMs,
} from '../../game/piece/fall/fall-speed';
import { editorCellType } from '../../rules/authored-cell-rules';
import {
  ANVIL_TYPE,
  BLOCK_DEFS,
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  ICE_TYPE,
  isBoardCollectibleType,
  isRandomEditorBlockType,
  isStandardType,
  LAVA_BLOCK_TYPE,
  PORTAL_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { cellPosition } from '../document/records';
import type { EditorBoard } from '../document/types';
import { average, clamp } from './numbers';

// A board that starts with tall structures shortens every fall, and so feels faster than its speed.

const FULL_FALL = BOARD_ROWS - 1;

/**
 * The portal needs its explicit 0, because a type missing here gets 0.55 if it has a block
 * definition.
 */
const STRUCTURE_WEIGHTS = new Map([
  [PORTAL_TYPE, 0],
  [STEEL_BLOCK_TYPE, 1],
  [CURSED_STATUE_BLOCK_TYPE, 1],
  [STEAMPUNK_GEAR_BLOCK_TYPE, 1],
  [LAVA_BLOCK_TYPE, 0.95],
  [ANVIL_TYPE, 0.9],
  [ICE_TYPE, 0.85],
  [BRICK_BLOCK_TYPE, 0.85],
  [WOODEN_CRATE_BLOCK_TYPE, 0.78],
  [BRICK_DAMAGED_BLOCK_TYPE, 0.7],
]);

/** In rows. */
export interface FallStructureMetrics {
  /** The fall in an empty column. */
  referenceDistance: number;
  meanReduction: number;
  effectiveDistance: number;
  distanceRatio: number;
}

interface Blocker {
  row: number;
  weight: number;
}

/** How much a cell counts as something that pieces will keep landing on. */
export function fallStructureCellWeight(type: number): number {
  // Has to come first, or a collectible with a block definition could end up with the fallback
  // weight below.
  if (isBoardCollectibleType(type)) return 0;
  if (isRandomEditorBlockType(type)) return 0.48;
  if (isStandardType(type)) return 0.45;
  return STRUCTURE_WEIGHTS.get(type) ?? (BLOCK_DEFS[type] ? 0.55 : 0);
}

/**
 * The top blocker decides how many rows are lost, and solidity how much of that loss counts. A
 * column whose top is steel keeps at least 0.72 + 0.18 = 0.9 of it, and density adds up to 0.1.
 * The early return also protects reduce, which throws on an empty list.
 */
function columnReduction(blockers: Blocker[]): number {
  if (blockers.length === 0) return 0;
  const top = blockers.reduce((highest, blocker) => (blocker.row < highest.row ? blocker : highest));
  const strongest = Math.max(...blockers.map(({ weight }) => weight));
  const density = Math.min(1, blockers.length / Math.max(1, BOARD_ROWS - top.row));
  const solidity = Math.min(1, 0.72 * top.weight + 0.18 * strongest + 0.1 * density);
  return (FULL_FALL - clamp(top.row - 1, 0, FULL_FALL)) * solidity;
}

export function fallStructureMetrics(cells: EditorBoard, columns: number): FallStructureMetrics {
  const blockers = Array.from({ length: columns }, (): Blocker[] => []);
  for (const [key, cell] of Object.entries(cells)) {
    const { row, col } = cellPosition(key);
    const weight = fallStructureCellWeight(editorCellType(cell));
    // Cells outside the rows or the counted columns are ignored.
    if (weight > 0 && row >= 0 && row < BOARD_ROWS) blockers[col]?.push({ row, weight });
  }
  // Largest first, so that the slice below drops the most shortened column: reductions of 6, 0 and
  // 0 average to 0.
  const reductions = blockers.map(columnReduction).sort((a, b) => b - a);
  // One tower is easily avoided.
  const meanReduction = average(columns >= 3 ? reductions.slice(1) : reductions);
  // At least one row remains, which keeps the ratio above 0.
  const effectiveDistance = Math.max(1, FULL_FALL - meanReduction);
  return {
    referenceDistance: FULL_FALL,
    meanReduction,
    effectiveDistance,
    distanceRatio: effectiveDistance / FULL_FALL,
  };
}

export function perceivedFallSpeed(
  value: unknown,
  { meanReduction, distanceRatio }: FallStructureMetrics,
): number {
  const speed = clampFallSpeedValue(value);
  // Small reductions leave the chosen speed as it is, merely clamped.
  if (meanReduction < 0.75) return speed;
  // Only 30 % of the shortening is felt: a ratio of 0.5 multiplies the time per row by 1 - 0.5 *
  // 0.3 = 0.85.
  return fallMsToSpeedValue(fallSpeedValueToFallMs(speed) * (1 - (1 - distanceRatio) * 0.3));
}
