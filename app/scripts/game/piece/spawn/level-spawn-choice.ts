/*
 * Draws the type of the next piece, and what a mystery block turns into, from the level's
 * settings. A spawn first rolls for a special piece, then asks for a lucky one, and falls back to
 * a standard symbol. The caller may pass its own random source; for shared sequences, the number
 * and order of draws matter as much as the results. The type count and the special pool are read
 * at each draw, so a change of level takes effect at once.
 */
import { configuredStandardTypes, isValidMysteryTarget, MISTERY_TYPE } from '../../../rules/block-table';
import type { RandomSource } from '../../../rules/seeded-random';
import type { ExcludedTypes, LuckSpawnRules } from '../../board/spawn/luck-spawn-rules';
import type { SpecialRollEntry } from '../../board/spawn/special-spawn-rules';
import type { BlockType } from '../../board/types';
import type { NextPieceChoice } from '../types';

export interface LevelSpawnChoiceDeps {
  /** How many standard symbols the level brings into play. */
  activeTypeCount(): number;
  /** The special pieces of the level, each with its chance. */
  specialRollPool(): readonly SpecialRollEntry[];
  weightedSpecialType(
    entries: readonly { weight: number; type: BlockType }[],
    random: RandomSource,
  ): BlockType;
  luckyBoardChoice: LuckSpawnRules['randomChoice'];
  /** For draws that players don't share. */
  random: RandomSource;
}

export interface TypeDrawOptions {
  excludeTypes?: ExcludedTypes;
  random?: RandomSource;
}

export interface LevelSpawnChoiceOptions extends TypeDrawOptions {
  /** Draws the standard symbol even when luck replaces it, so that luck never shifts a shared sequence. */
  consumeBaseBeforeLuck?: boolean;
}

export interface LevelSpawnChoice {
  randomConfiguredStandardType(options?: TypeDrawOptions & { typeCount?: number }): BlockType;
  randomTypeFromPool(pool: readonly BlockType[], options?: TypeDrawOptions): BlockType;
  randomLevelSpawnChoice(options?: LevelSpawnChoiceOptions): NextPieceChoice;
  /** What a mystery block turns into. */
  randomMysteryRevealType(random?: RandomSource): BlockType;
}

const totalPercent = (entries: readonly SpecialRollEntry[]): number =>
  entries.reduce((total, { percent }) => total + percent, 0);

const byPercent = (entries: readonly SpecialRollEntry[]) =>
  entries.map(({ type, percent }) => ({ type, weight: percent }));

/**
 * Needs a non-empty list and a number below 1: with four types, 0.7 gives index 2, while 1 would
 * run past the end.
 */
const drawOne = (types: readonly BlockType[], random: RandomSource): BlockType =>
  types[Math.floor(random() * types.length)];

export function createLevelSpawnChoice(deps: LevelSpawnChoiceDeps): LevelSpawnChoice {
  function randomConfiguredStandardType({
    excludeTypes,
    typeCount = deps.activeTypeCount(),
    random = deps.random,
  }: TypeDrawOptions & { typeCount?: number } = {}): BlockType {
    const excluded = new Set(excludeTypes ?? []);
    const configured = configuredStandardTypes(typeCount);
    const allowed = configured.filter((type) => !excluded.has(type));
    // When the exclusions leave nothing, the first configured type is returned although it is
    // excluded, and no random number is used.
    return allowed.length > 0 ? drawOne(allowed, random) : (configured[0] ?? 0);
  }

  function rolledSpecialType(excludeTypes: ExcludedTypes, random: RandomSource): BlockType | null {
    const pool = deps.specialRollPool();
    // The chance counts the whole pool, excluded types too. With specials of 5 and 10 percent, a
    // roll of 0.12 passes and 0.15 fails; if the first is excluded, the second gets the full 15.
    // An empty pool uses up no number.
    if (pool.length === 0 || random() >= totalPercent(pool) / 100) return null;
    const excluded = new Set(excludeTypes ?? []);
    const allowed = pool.filter(({ type }) => !excluded.has(type));
    return allowed.length > 0 ? deps.weightedSpecialType(byPercent(allowed), random) : null;
  }

  return {
    randomConfiguredStandardType,
    randomTypeFromPool(pool, { excludeTypes, random = deps.random } = {}) {
      const excluded = new Set(excludeTypes ?? []);
      const allowed = pool.filter((type) => Number.isInteger(type) && !excluded.has(type));
      // Exclusions give way when they would leave nothing; an empty pool ends in type 0.
      const types = allowed.length > 0 ? allowed : pool;
      return types.length > 0 ? drawOne(types, random) : 0;
    },
    randomLevelSpawnChoice({ excludeTypes, random = deps.random, consumeBaseBeforeLuck = false } = {}) {
      const special = rolledSpecialType(excludeTypes, random);
      if (special !== null) return { type: special, lucky: false };
      const standard = () => randomConfiguredStandardType({ excludeTypes, random });
      // With a shared source, a lucky player and an unlucky one both use up this draw here. Drawn
      // only when needed, it would leave the lucky player's sequence one number behind.
      const base = consumeBaseBeforeLuck ? standard() : null;
      const lucky = deps.luckyBoardChoice({ excluded: excludeTypes });
      // Compares with null because 0 is a valid type, which `||` would throw away and draw again.
      return lucky ?? { type: base ?? standard(), lucky: false };
    },
    randomMysteryRevealType(random = deps.random) {
      // Filtered before adding up, unlike the spawn roll: a mystery block at 5 percent beside
      // another special at 10 leaves a chance of 10. It also can't turn into itself.
      const entries = deps
        .specialRollPool()
        .filter(({ type, percent }) => type !== MISTERY_TYPE && percent > 0 && isValidMysteryTarget(type));
      if (entries.length > 0 && random() * 100 < Math.min(100, totalPercent(entries))) {
        return deps.weightedSpecialType(byPercent(entries), random);
      }
      return randomConfiguredStandardType({ random });
    },
  };
}
