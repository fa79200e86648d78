/*
 * Builds the starting records of a run: level 1 without points, a 900 ms fall and three minutes
 * (180000 ms) left.
 */
import type { ActiveLevelConfig } from '../launch/types';
import type { GameplayTiming, RunProgress } from './types';

export function createRunProgressState(initialLevelConfig: ActiveLevelConfig): RunProgress {
  return { activeLevelConfig: initialLevelConfig, score: 0, level: 1, adminUsed: false, wonCampaign: null };
}

export function createGameplayTimingState(): GameplayTiming {
  return { dropMs: 900, timeLeftMs: 180000 };
}
