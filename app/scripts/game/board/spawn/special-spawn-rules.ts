/*
 * Works out which specials may fall and with what chance per piece, and offers a pick by weight.
 * The weight table for the mode is first narrowed to droppable, allowed ids with a known type.
 * Then either the percents set for each special apply, after the bomb bonuses, or one overall
 * chance is split by weight. Both ways return entries in table order without those at 0, and
 * config and mode are read anew on each call.
 */
import { UNKNOWN_BLOCK_TYPE } from '../../../rules/block-table';
import type { SpecialSpawnWeight } from '../../../rules/special-spawn-odds';
import type { BlockType } from '../types';

export interface SpecialSpawnEntry extends SpecialSpawnWeight {
  readonly type: BlockType;
}

export interface SpecialRollEntry extends SpecialSpawnEntry {
  /** Chance per piece. */
  readonly percent: number;
}

export type SpecialPercents = Record<string, number>;

export interface SpecialSpawnConfig {
  globalLevel: number;
  /**
   * An id that is missing here keeps its default; only an explicit entry overrules it.
   */
  allowedSpecials?: Readonly<Record<string, boolean>> | null;
  /** The overall chance, split by weight. */
  specialSpawnChance?: number | null;
  /** A chance for each special; takes precedence. */
  specialSpawnPercents?: Readonly<SpecialPercents> | null;
}

/** The tables and limits that the spawn rules work with. */
export interface SpecialSpawnSettings {
  specialWeights: readonly SpecialSpawnWeight[];
  deathmatchWeights: readonly SpecialSpawnWeight[];
  specialTypeById: Readonly<Record<string, BlockType | undefined>>;
  nonDroppableIds: ReadonlySet<string>;
  defaultChance: number;
  minChance: number;
  maxChance: number;
}

export interface SpecialSpawnReaders {
  getConfig(): SpecialSpawnConfig;
  isDeathmatch(): boolean;
  /** Percent that a long time without a bomb adds to the bomb. */
  bombDroughtBonus(): number;
  /** Percent that a crowded survival board adds to the bomb; nothing outside survival. */
  survivalBombBonus(): number | null | undefined;
}

export interface SpecialSpawnRulesDeps extends SpecialSpawnSettings, SpecialSpawnReaders {
  /** Shares a total among ids in tenths of a percent, in proportion to their weights. */
  distribute(
    ids: readonly string[],
    totalPercent: number,
    weights: Readonly<SpecialPercents>,
  ): SpecialPercents;
}

export interface SpecialSpawnRules {
  /** An overall chance as a whole percent. */
  clampChance(value: unknown): number;
  /** A percent in tenths. */
  roundPercent(value: unknown): number;
  weightForId(id: string): number;
  isAllowed(id: string): boolean;
  /** What may fall at all, in the order of the weight table. */
  pool(): SpecialSpawnEntry[];
  /** What may fall, with its chance per piece. */
  rollPool(): SpecialRollEntry[];
  bombDroughtAdjustedPercents(
    pool: readonly SpecialSpawnEntry[],
    configured: Readonly<SpecialPercents>,
  ): SpecialPercents;
  weightedType(entries: readonly { weight: number; type: BlockType }[], random: () => number): BlockType;
}

const BOMB_ID = 'bomb';
const SKULL_ID = 'skull';
const FIRST_SKULL_LEVEL = 3;
const MAX_SURVIVAL_BOMB_PERCENT = 20;

const sum = (values: readonly number[]): number => values.reduce((total, value) => total + value, 0);

export function createSpecialSpawnRules(deps: SpecialSpawnRulesDeps): SpecialSpawnRules {
  function clampChance(value: unknown): number {
    // Number() turns null and an empty string into 0, which would read as a chance of 0 instead of
    // as the default.
    const number = value === null || value === '' ? Number.NaN : Number(value);
    const chance = Number.isFinite(number) ? Math.round(number) : deps.defaultChance;
    return Math.min(deps.maxChance, Math.max(deps.minChance, chance));
  }

  // Anything that is no number becomes 0, and 12.34 becomes 12.3.
  const roundPercent = (value: unknown): number =>
    Math.min(100, Math.max(0, Math.round((Number(value) || 0) * 10) / 10));

  function isAllowed(id: string): boolean {
    const { allowedSpecials, globalLevel } = deps.getConfig();
    if (allowedSpecials && Object.hasOwn(allowedSpecials, id)) return allowedSpecials[id] === true;
    return id === BOMB_ID || (id === SKULL_ID && globalLevel >= FIRST_SKULL_LEVEL);
  }

  function pool(): SpecialSpawnEntry[] {
    const weights = deps.isDeathmatch() ? deps.deathmatchWeights : deps.specialWeights;
    const entries: SpecialSpawnEntry[] = [];
    for (const { id, weight } of weights) {
      const type = deps.specialTypeById[id];
      if (type === undefined || !Number.isInteger(type) || type === UNKNOWN_BLOCK_TYPE) continue;
      if (weight > 0 && !deps.nonDroppableIds.has(id) && isAllowed(id)) entries.push({ id, weight, type });
    }
    return entries;
  }

  function bombDroughtAdjustedPercents(
    entries: readonly SpecialSpawnEntry[],
    configured: Readonly<SpecialPercents>,
  ): SpecialPercents {
    const base: SpecialPercents = {};
    for (const { id } of entries) base[id] = roundPercent(configured[id]);
    const bomb = base[BOMB_ID];

    const survivalBonus = deps.survivalBombBonus();
    // Any number, even 0, ends the method here, so the drought bonus never comes on top of the
    // survival one.
    if (typeof survivalBonus === 'number') {
      // A bomb at 0 or outside the pool gets no survival bonus.
      if (!bomb) return base;
      const raised = Math.min(MAX_SURVIVAL_BOMB_PERCENT, bomb + Math.max(0, survivalBonus));
      return { ...base, [BOMB_ID]: roundPercent(raised) };
    }

    // Elsewhere the others pay for the extra bombs.
    const bonus = deps.bombDroughtBonus();
    // Unlike in survival, a bomb set to 0 does gain here; one outside the pool does not.
    if (!(bonus > 0) || bomb === undefined) return base;
    const others = entries.map(({ id }) => id).filter((id) => id !== BOMB_ID && (base[id] ?? 0) > 0);
    const othersTotal = roundPercent(sum(others.map((id) => base[id] ?? 0)));
    // The others can't give more than they have: a bonus of 5 against a total of 3 moves 3.
    const shift = Math.min(roundPercent(bonus), othersTotal);
    if (shift <= 0) return base;
    // Cleared first, so that an id the split leaves out ends at 0 instead of its old percent.
    for (const id of others) base[id] = 0;
    const weights = Object.fromEntries(others.map((id) => [id, roundPercent(configured[id])]));
    return {
      ...base,
      ...deps.distribute(others, roundPercent(othersTotal - shift), weights),
      [BOMB_ID]: roundPercent(bomb + shift),
    };
  }

  // Goes through the entries in order and hands out at most 100 percent in all, so later ones are
  // cut or dropped: 60 and 60 become 60 and 40.
  function authoredRollPool(
    entries: readonly SpecialSpawnEntry[],
    configured: Readonly<SpecialPercents>,
  ): SpecialRollEntry[] {
    const percents = bombDroughtAdjustedPercents(entries, configured);
    const result: SpecialRollEntry[] = [];
    let left = 100;
    for (const entry of entries) {
      const percent = Math.min(left, roundPercent(percents[entry.id]));
      if (percent <= 0) continue;
      result.push({ ...entry, percent });
      // Rounded to tenths again because repeated subtraction drifts in floating point.
      left = roundPercent(left - percent);
    }
    return result;
  }

  return {
    clampChance,
    roundPercent,
    // Reads the ordinary table even in deathmatch.
    weightForId: (id) => deps.specialWeights.find((entry) => entry.id === id)?.weight ?? 0,
    isAllowed,
    pool,
    rollPool() {
      const entries = pool();
      const { specialSpawnChance, specialSpawnPercents } = deps.getConfig();
      if (entries.length === 0) return [];
      // An empty object counts as set, so each special gets 0 and nothing falls.
      if (specialSpawnPercents && typeof specialSpawnPercents === 'object') {
        return authoredRollPool(entries, specialSpawnPercents);
      }
      const chance = clampChance(specialSpawnChance);
      // This is above 0, because the pool is not empty and holds positive weights only; the
      // division below relies on that.
      const totalWeight = sum(entries.map(({ weight }) => weight));
      // Each share is rounded on its own, so the sum can miss the chance slightly: three equal
      // weights at 10 give 3.3 each.
      return entries
        .map((entry) => ({ ...entry, percent: roundPercent((chance * entry.weight) / totalWeight) }))
        .filter(({ percent }) => percent > 0);
    },
    bombDroughtAdjustedPercents,
    weightedType(entries, random) {
      let roll = random() * sum(entries.map(({ weight }) => weight));
      for (const { weight, type } of entries) {
        roll -= weight;
        if (roll <= 0) return type;
      }
      // Reached when a draw above 1 or a rounding error leaves the roll positive; an empty list
      // gives 0.
      return entries.at(-1)?.type ?? 0;
    },
  };
}
