/*
 * Describes the data that the spawn rules of deathmatch and survival take and return; nothing here
 * runs. Deathmatch goes by elapsed time and survival by level, but both give allowed specials and
 * a share for each.
 */
import type { SpecialSpawnWeight } from '../../../rules/special-spawn-odds';
import type { SpecialPercents } from '../../board/spawn/special-spawn-rules';

/** What the minutes of a deathmatch change. */
export interface DeathmatchProgressionConfiguration {
  completedMinutes: number;
  maxTypes: number;
  allowedSpecials: Record<string, boolean>;
  specialSpawnPercents: SpecialPercents;
  speedPercent: number;
}

/**
 * Time comes in as seconds, while the resulting configuration counts completed minutes.
 */
export interface DeathmatchProgressionOptions {
  elapsedSeconds: number;
  specialChance: number;
  blockTypes: number;
  initialSpeedPercent: number;
  maxSpeedPercent: number;
}

/**
 * The ids unlocked at a given time are what the shares are divided among.
 */
export interface DeathmatchProgression {
  unlockedSpecialIds(elapsedSeconds: number): string[];
  /** Only what has a share. */
  specialSpawnPercents(totalChance: unknown, unlockedIds: readonly string[]): SpecialPercents;
  configuration(options: DeathmatchProgressionOptions): DeathmatchProgressionConfiguration;
}

export interface DeathmatchProgressionTables {
  unlockOrder: readonly string[];
  spawnWeights: readonly SpecialSpawnWeight[];
  progressionIntervalSeconds: number;
  initialSpecialTypes: number;
  initialStandardTypes: number;
  maxSpeedMinutes: number;
}

/**
 * Carries the total chance next to the shares, which the deathmatch configuration does not.
 */
export interface SurvivalSpecialConfiguration {
  allowedSpecials: Record<string, boolean>;
  specialSpawnChance: number;
  specialSpawnPercents: SpecialPercents;
}

/**
 * By proportion, a total of 10 with weights 1 and 3 gives 2.5 and 7.5.
 */
export interface SurvivalSpecialRules {
  unlockedSpecialIds(level: number): string[];
  configuration(level: number): SurvivalSpecialConfiguration;
  /** Shares a total among ids in tenths of a percent, in proportion to their weights. */
  distribute(
    ids: readonly string[],
    totalPercent: number,
    weights?: Readonly<SpecialPercents> | null,
  ): SpecialPercents;
}
