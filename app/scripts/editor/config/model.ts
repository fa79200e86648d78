/*
 * Turns whatever a level or a clipboard holds into complete, bounded settings for the
 * configuration tab. Parameters are coerced and clamped one by one; specials pass from the allowed
 * map to the active ids, then to shares, and last to maps that cover the whole table. The factory
 * keeps no state and calls no method through `this`, so its functions can be handed on singly.
 * Clamping, rounding of percentages and validation of missions come in as dependencies.
 */
import type { LevelSettings } from '../../campaign/campaign-data-types';
import { isUnlimitedTimeMs } from '../../game/launch/unlimited-time';
import { normalizeConfigTimeSeconds } from '../../game/outcome/clock/level-clock-time';
import type { AuthoredMission, Mission } from '../../game/outcome/types';
import { fallMsToSpeedValue, fallSpeedValueToFallMs } from '../../game/piece/fall/fall-speed';
import { blockIndexToId, NORMAL_BLOCK_COUNT } from '../../rules/block-table';
import { isRecord } from '../../rules/is-record';
import {
  dealTenths,
  EDITOR_ACTIVE_SPECIALS,
  EDITOR_SPECIAL_INITIAL_PERCENT,
  SPECIAL_SPAWN_WEIGHTS,
} from '../../rules/special-spawn-odds';
import { MAX_LEVEL_MISSIONS, UNTOUCHED_LEVEL } from '../../rules/worlds/world-limits';

/**
 * Serves both as the lower clamp in normalizeParams and as the minimum the view puts back on the
 * variety slider.
 */
export const MIN_BLOCK_VARIETY = 2;

export type AllowedSpecials = Readonly<Record<string, unknown>>;
export type SpecialPercents = Record<string, number>;

export interface ConfigParams {
  fallMs: number;
  maxTypes: number;
  /** 0 is unlimited. */
  timeMs: number;
}

/** Both maps hold every special. */
export interface ConfigSpecials {
  specialSpawnChance: number;
  allowedSpecials: Record<string, boolean>;
  specialSpawnPercents: SpecialPercents;
}

export interface EditorConfigModelDeps {
  clampSpecialSpawnChancePercent(value: unknown): number;
  roundSpecialSpawnPercent(value: unknown): number;
  normalizeLevelMissions(missions: unknown): Mission[];
}

/** The defaults, limits and rounding on which the panel, its clipboard and the guides agree. */
export interface EditorConfigModel {
  /** In table order, which decides every tie. */
  specialIds(): string[];
  specialIsActive(allowed: AllowedSpecials, id: string): boolean;
  activeSpecialIds(allowed: AllowedSpecials): string[];
  /** Shares a total chance in tenths, by the largest remainder. */
  distributedSpecialPercents(chance: unknown, activeIds: readonly string[]): SpecialPercents;
  /** Of the active specials only: what the level stores, cut to 100 in all, or else its share of `chance`. */
  specialPercentsForLevel(
    level: Partial<Record<keyof LevelSettings, unknown>>,
    chance: unknown,
    allowed: AllowedSpecials,
  ): SpecialPercents;
  normalizeSpecials(source: unknown): ConfigSpecials;
  normalizeParams(source: unknown): ConfigParams;
  /** Takes a list, or a record with `missions`. */
  normalizeMissions(source: unknown): AuthoredMission[];
}

/**
 * The weight of a special when a total chance is shared out. An id without an entry weighs 1,
 * while an entry of 0 stays 0 and so takes no share.
 */
export const initialSpecialPercent = (id: string): number => EDITOR_SPECIAL_INITIAL_PERCENT[id] ?? 1;

const asRecord = (value: unknown): Record<string, unknown> => (isRecord(value) ? value : {});

const specialIds = (): string[] => SPECIAL_SPAWN_WEIGHTS.map(({ id }) => id);

/**
 * A key the level itself holds decides, and only a real `true` switches the special on: 'true' or
 * 1 counts as off. Without such a key the editor's default list decides.
 */
const specialIsActive = (allowed: AllowedSpecials, id: string): boolean =>
  Object.hasOwn(allowed, id) ? allowed[id] === true : EDITOR_ACTIVE_SPECIALS.includes(id);

const activeSpecialIds = (allowed: AllowedSpecials): string[] =>
  specialIds().filter((id) => specialIsActive(allowed, id));

/**
 * Accepts anything; what is no record is read as an empty one. The fall time goes through the
 * slider's scale and back, so 400 becomes 397. Comparing two normalized values therefore shows no
 * difference that comes from the scale alone.
 */
export function normalizeParams(source: unknown): ConfigParams {
  // The default stands in only for a missing timeMs. A null passes on, becomes 0 through Number
  // and ends as unlimited.
  const { fallMs, maxTypes, timeMs = UNTOUCHED_LEVEL.timeMs, timeUnlimited } = asRecord(source);
  // NaN and 0 are both falsy, so 'abc' and 0 give the full block count, whereas 1 survives here
  // and is raised to 2 by the clamp below.
  const variety = Math.trunc(Number(maxTypes)) || NORMAL_BLOCK_COUNT;
  const limitMs = Math.trunc(Number(timeMs));
  // The flag wins over a stored time: 120 000 ms with timeUnlimited true still gives 0.
  const unlimited = timeUnlimited === true || isUnlimitedTimeMs(limitMs);
  return {
    fallMs: fallSpeedValueToFallMs(fallMsToSpeedValue(fallMs)),
    maxTypes: Math.min(NORMAL_BLOCK_COUNT, Math.max(MIN_BLOCK_VARIETY, variety)),
    timeMs: unlimited ? 0 : normalizeConfigTimeSeconds(limitMs / 1000) * 1000,
  };
}

/**
 * Drops the two fields that do not belong in an authored mission, the progress and the _uid, and
 * turns a block mission's table index into its id. The spread makes a new object, so the mission
 * passed in stays unchanged.
 */
function authoredMission({ completed: _progress, _uid, ...mission }: Mission): AuthoredMission {
  return mission.kind === 'block' ? { ...mission, blockIdx: blockIndexToId(mission.blockIdx) } : mission;
}

export function createEditorConfigModel(deps: EditorConfigModelDeps): EditorConfigModel {
  const roundPercent = (value: unknown): number => deps.roundSpecialSpawnPercent(value);

  // Counts in whole tenths, so that the shares add up without drift: a chance of 1 is 10 units,
  // dealt to hook, portal and joker as 4, 3 and 3. A chance of 0 gives an empty map, so callers
  // must expect ids without an entry.
  function distributedSpecialPercents(chance: unknown, activeIds: readonly string[]): SpecialPercents {
    const totalUnits = deps.clampSpecialSpawnChancePercent(chance) * 10;
    if (totalUnits === 0) return {};
    const weights = activeIds.map((id) => ({ id, weight: initialSpecialPercent(id) }));
    return dealTenths(
      weights.filter(({ weight }) => weight > 0),
      totalUnits,
    );
  }

  const specialPercentsForLevel: EditorConfigModel['specialPercentsForLevel'] = (level, chance, allowed) => {
    const ids = activeSpecialIds(allowed);
    const stored = level.specialSpawnPercents;
    // Stored percentages, when present, win over the chance; it is shared out only for a level
    // that has none.
    if (!isRecord(stored)) return distributedSpecialPercents(chance, ids);

    const percents: SpecialPercents = {};
    let remaining = 100;
    // Earlier ids in table order are served first. With 80 and 50 stored, the first keeps 80 and
    // the second gets the 20 that remain; later ones get 0.
    for (const id of ids) {
      percents[id] = Math.min(remaining, roundPercent(stored[id]));
      // Rounded again because subtracting tenths drifts in floating point: 0.3 - 0.1 gives
      // 0.19999999999999998.
      remaining = roundPercent(remaining - percents[id]);
    }
    return percents;
  };

  // The chance returned is the sum of the shares, not the stored chance, so the two agree up to
  // rounding: a lone 12.5 gives 13. Inactive specials still get an entry, since percents[id] is
  // undefined for them and goes through the same rounding.
  function normalizeSpecials(source: unknown): ConfigSpecials {
    const level = asRecord(source);
    const allowed = asRecord(level.allowedSpecials);
    const percents = specialPercentsForLevel(level, level.specialSpawnChance, allowed);
    const total = Object.values(percents).reduce((sum, percent) => sum + percent, 0);
    return {
      // Tenths first: a sum of 12.5 may come out a hair below it.
      specialSpawnChance: Math.round(roundPercent(total)),
      allowedSpecials: Object.fromEntries(specialIds().map((id) => [id, specialIsActive(allowed, id)])),
      specialSpawnPercents: Object.fromEntries(specialIds().map((id) => [id, roundPercent(percents[id])])),
    };
  }

  return {
    specialIds,
    specialIsActive,
    activeSpecialIds,
    distributedSpecialPercents,
    specialPercentsForLevel,
    normalizeSpecials,
    normalizeParams,
    // Validation runs before the cut, so invalid entries do not use up places in the limit.
    normalizeMissions: (source) =>
      deps
        .normalizeLevelMissions(Array.isArray(source) ? source : asRecord(source).missions)
        .slice(0, MAX_LEVEL_MISSIONS)
        .map(authoredMission),
  };
}
