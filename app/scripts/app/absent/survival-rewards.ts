/*
 * Reports no reward chances for survival, and a context whose measures are all 0.
 */
import type { RewardChance, SurvivalRewardContext } from '../../game/blocks/hidden-reward-rolls';
import type { Grid } from '../../game/board/types';

/** Survival isn't offered: its containers would hide nothing by chance. */
export const survivalHiddenRewardChances = (_: SurvivalRewardContext): readonly RewardChance[] => [];

/**
 * Only the ice boot flag is read, and counts as false when left out; the grid, columns and time
 * left change nothing.
 */
export const survivalRewardContext = ({
  iceBootActive = false,
}: {
  grid: Grid;
  cols: number;
  timeLeftMs: number;
  iceBootActive?: boolean;
}): SurvivalRewardContext => ({ counts: {}, urgency: 0, crowding: 0, pressure: 0, iceBootActive });
