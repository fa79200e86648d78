/*
 * Builds three rule sets that depend on one another in a circle: deathmatch needs survival's way
 * of sharing out percentages and the spawn rules' clamp, survival needs the spawn weights, and the
 * spawn rules share out through survival too. Arrow functions close the circle by looking up
 * `survival` and `spawn` only when they are called. The deathmatch and survival factories must
 * therefore keep these links for later: calling one while still building would reach a constant
 * that has no value yet and throw.
 */
import {
  createSpecialSpawnRules,
  type SpecialSpawnReaders,
  type SpecialSpawnRules,
  type SpecialSpawnRulesDeps,
  type SpecialSpawnSettings,
} from './special-spawn-rules';

type Distribute = SpecialSpawnRulesDeps['distribute'];

/** What the progression of a deathmatch takes from the two other rule sets. */
export interface DeathmatchProgressionLinks {
  distributeSpecialPercents: Distribute;
  clampSpawnChance(value: unknown): number;
}

/** What the special pieces of survival take from the spawn rules. */
export interface SurvivalSpecialLinks {
  weightForId(id: string): number;
}

export interface SpecialSpawnRuntimeOptions<
  DeathmatchDeps,
  SurvivalDeps,
  Deathmatch,
  Survival extends { distribute: Distribute },
> extends SpecialSpawnReaders {
  createDeathmatchProgression(deps: DeathmatchDeps & DeathmatchProgressionLinks): Deathmatch;
  createSurvivalSpecialRules(deps: SurvivalDeps & SurvivalSpecialLinks): Survival;
  deathmatchDeps: DeathmatchDeps;
  survivalDeps: SurvivalDeps;
  spawnDeps: SpecialSpawnSettings;
}

export interface SpecialSpawnRuntime<Deathmatch, Survival> {
  deathmatch: Deathmatch;
  survival: Survival;
  spawn: SpecialSpawnRules;
}

/** The three rule sets need each other, but only once a piece is chosen. */
export function createSpecialSpawnRuntime<
  DeathmatchDeps,
  SurvivalDeps,
  Deathmatch,
  Survival extends { distribute: Distribute },
>(
  options: SpecialSpawnRuntimeOptions<DeathmatchDeps, SurvivalDeps, Deathmatch, Survival>,
): SpecialSpawnRuntime<Deathmatch, Survival> {
  const distribute: Distribute = (ids, total, weights) => survival.distribute(ids, total, weights);

  // The links come after the spread here and in the two calls below, so they win over an entry of
  // the same name in the caller's dependencies.
  const deathmatch = options.createDeathmatchProgression({
    ...options.deathmatchDeps,
    distributeSpecialPercents: distribute,
    clampSpawnChance: (value: unknown) => spawn.clampChance(value),
  });
  const survival = options.createSurvivalSpecialRules({
    ...options.survivalDeps,
    weightForId: (id: string) => spawn.weightForId(id),
  });
  const spawn = createSpecialSpawnRules({
    ...options.spawnDeps,
    // Each reader is called through `options`, which keeps it as `this` and picks up a method that
    // is replaced later.
    getConfig: () => options.getConfig(),
    isDeathmatch: () => options.isDeathmatch(),
    bombDroughtBonus: () => options.bombDroughtBonus(),
    survivalBombBonus: () => options.survivalBombBonus(),
    distribute,
  });
  return { deathmatch, survival, spawn };
}
