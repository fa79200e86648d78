/*
 * Hands the caller's block types and starting speed back for deathmatch, and gives survival no
 * specials and no bomb bonus.
 */
import type { SpawnModeRules } from '../../game/piece/spawn-mode-rules';

/** Survival and deathmatch aren't offered: their levels would have no special pieces. */
export const ABSENT_SPAWN_MODE_RULES: SpawnModeRules = {
  createDeathmatchProgression: () => ({
    // Nothing advances with time: 5 block types and a speed of 120 come back as 5 and 120 at each
    // call.
    configuration: ({ blockTypes, initialSpeedPercent }) => ({
      completedMinutes: 0,
      maxTypes: blockTypes,
      allowedSpecials: {},
      specialSpawnPercents: {},
      speedPercent: initialSpeedPercent,
    }),
  }),
  createSurvivalSpecialRules: () => ({
    unlockedSpecialIds: () => [],
    configuration: () => ({ allowedSpecials: {}, specialSpawnChance: 0, specialSpawnPercents: {} }),
    distribute: () => ({}),
  }),
  survivalBombPressure: () => ({ bonusPercent: 0 }),
};
