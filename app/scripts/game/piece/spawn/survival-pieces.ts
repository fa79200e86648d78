import { BRICK_BLOCK_TYPE, BRICK_DAMAGED_BLOCK_TYPE, isBrickBlockType } from '../../../rules/block-table';
import type { RandomSource } from '../../../rules/seeded-random';
import type { BlockType } from '../../board/types';
import { normalizeFallMsForPlay } from '../fall/fall-speed';

export const SURVIVAL_INITIAL_FALL_MS = 500;
export const SURVIVAL_SPEED_MULTIPLIER_PER_LEVEL = 0.98;
const DAMAGED_BRICK_CHANCE = 0.6;

/** Milliseconds per cell on that level of a survival run. */
export function survivalFallMs(level: unknown): number {
  const completed = Math.max(0, Math.floor(Number(level) || 1) - 1);
  return normalizeFallMsForPlay(SURVIVAL_INITIAL_FALL_MS * SURVIVAL_SPEED_MULTIPLIER_PER_LEVEL ** completed);
}

/** Survival rolls for bricks of either kind at once, and mostly hands out damaged ones. */
export function survivalBrickType(type: BlockType, random: RandomSource): BlockType {
  if (!isBrickBlockType(type)) return type;
  return random() < DAMAGED_BRICK_CHANCE ? BRICK_DAMAGED_BLOCK_TYPE : BRICK_BLOCK_TYPE;
}
