import { MATCHABLE_SPECIALS } from '../../../rules/authored-cell-rules';
import { clamp, sum } from '../numbers';
import type { EstimatedLevel } from './input';
import { FALLING_OBSTACLE_WEIGHT } from './obstacle-weights';

type Odds = ReadonlyMap<string, number>;

/** How much of a linking block a mystery and a joker are worth. */
export const MYSTERY_WORTH = 0.72;
export const JOKER_WORTH = 0.68;

export interface SpawnProfile {
  /** The chance that a piece is this block. */
  direct: Odds;
  /** The chance that a piece can join a link of this block. */
  generic: Odds;
  /** The same among the pieces that can link at all. */
  normalized: Odds;
  matchableMass: number;
  /** The number of equally likely types that would match as often. */
  effectiveDiversity: number;
  fallingObstaclePressure: number;
  /** Mysteries and jokers raise the odds of a block that falls, but never stand in for one that doesn't. */
  targetProbability(id: string): number;
}

const odds = (entries: (readonly [string, number])[]): Odds =>
  new Map(entries.filter(([, chance]) => chance > 0));

const scaled = (table: Odds, factor: number): Odds =>
  odds([...table].map(([id, chance]) => [id, chance * factor]));

const evenly = (ids: readonly string[], chance: number): Odds =>
  odds(ids.map((id) => [id, chance / ids.length]));

const withShare = (table: Odds, share: number): Odds => scaled(table, 1 + share / sum(table.values()));

/** The chance that so many linking pieces in a row are of one type. */
export const collisionChance = (normalized: Odds, pieces: number): number =>
  Math.max(1e-9, sum([...normalized.values()].map((chance) => chance ** pieces)));

export function spawnProfile({ standardIds, standardTypes, specialPercents }: EstimatedLevel): SpawnProfile {
  const specials = [...specialPercents].map(([id, percent]) => [id, percent / 100] as const);
  const specialMass = clamp(sum(specialPercents.values()) / 100, 0, 1);
  const symbols = standardIds.slice(0, standardTypes);
  const direct = odds([
    ...symbols.map((id) => [id, (1 - specialMass) / standardTypes] as const),
    ...specials,
  ]);
  const chanceOf = (id: string): number => direct.get(id) ?? 0;

  const linking = odds([...symbols, ...MATCHABLE_SPECIALS].map((id) => [id, chanceOf(id)]));
  const wildcards = MYSTERY_WORTH * chanceOf('mistery') + JOKER_WORTH * chanceOf('joker');
  // Where nothing else falls that links, they turn into any symbol of the level.
  const generic = linking.size > 0 ? withShare(linking, wildcards) : evenly(symbols, wildcards);
  const matchableMass = clamp(sum(generic.values()), 0.01, 1);
  const normalized = scaled(generic, 1 / matchableMass);

  return {
    direct,
    generic,
    normalized,
    matchableMass,
    effectiveDiversity: clamp(1 / collisionChance(normalized, 2), 1, 40),
    fallingObstaclePressure: sum(
      specials.map(([id, chance]) => chance * (FALLING_OBSTACLE_WEIGHT.get(id) ?? 0)),
    ),
    targetProbability(id) {
      const own = generic.get(id);
      if (!own) return 0;
      const jokers = chanceOf('joker') * (MATCHABLE_SPECIALS.has(id) ? 0.72 : 0.58);
      return clamp(own + (jokers * chanceOf(id)) / Math.max(0.08, matchableMass), 0, 0.96);
    },
  };
}
