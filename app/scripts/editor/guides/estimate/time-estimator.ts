/*
 * Turns a level and its missions into time marks in seconds, and grades a time limit against them.
 * `estimateEditorLevelTime` normalizes the input, derives the spawn odds and from them the board
 * profile, then estimates three kinds of work and merges them into one. Each mark takes a number
 * of turns from the mean and deviation of that work and converts it with the pace of its band.
 * `editorTimeTierForEstimate` needs nothing but the finished marks.
 */
import { clamp, finiteOr, sum, toTenths } from '../numbers';
import { boardProfile } from './board-profile';
import { type LevelTimeInput, normalizeInput } from './input';
import { comboMissionWork, genericMissionWork } from './link-work';
import { spawnProfile } from './spawn-profile';
import { specificMissionWork } from './target-work';
import { mergeOverlapping, type ProfiledLevel, slowedBy } from './work';

export const EDITOR_TIME_ESTIMATOR_VERSION = 6;

const TIGHT_FREE_PLAY_SECONDS = 15;
const TARGET_TIME_STEP_SECONDS = 15;
const GENEROUS_FREE_PLAY_SECONDS = 45;
const VERY_GENEROUS_FREE_PLAY_SECONDS = 90;
const FAST_DROP_CELLS_PER_SECOND = 28;

/** A pace of play, in seconds: thought before a drop, rest after it, and the hold of a match wave. */
interface Band {
  planning: number;
  settle: number;
  wave: number;
}

/**
 * Each band is slower than the one before in all three values; keep it so when tuning, as the
 * marks are meant to rise in this order.
 */
const BANDS = {
  fast: { planning: 0.36, settle: 0.1, wave: 0.3 },
  target: { planning: 0.7, settle: 0.15, wave: 0.44 },
  comfortable: { planning: 1.02, settle: 0.19, wave: 0.54 },
  abundant: { planning: 1.34, settle: 0.22, wave: 0.62 },
} satisfies Record<string, Band>;

/** The marks are whole seconds and never decrease; they are infinite where a mission can't be done. */
export interface LevelTimeEstimate {
  feasible: boolean;
  fastSeconds: number;
  /**
   * When the missions are done at the target pace, before any free play is added.
   */
  missionSeconds: number;
  /** The limit to propose. */
  targetSeconds: number;
  comfortableSeconds: number;
  abundantSeconds: number;
  expectedTurns: number;
  deviationTurns: number;
  /** The turns of each kind of work on its own. */
  components: { generic: number; specific: number; combo: number };
}

export type TimeTier = 'insufficient' | 'scarce' | 'tight' | 'generous' | 'veryGenerous';

/**
 * Serves both ends: 0 for a level without missions and `Infinity` for one that can't be done,
 * where `feasible` turns false.
 */
const uniformEstimate = (value: number, generic = 0, combo = 0): LevelTimeEstimate => ({
  feasible: Number.isFinite(value),
  fastSeconds: value,
  missionSeconds: value,
  targetSeconds: value,
  comfortableSeconds: value,
  abundantSeconds: value,
  expectedTurns: value,
  deviationTurns: value,
  components: { generic, specific: value, combo },
});

/** From about eight cells a second on, pieces begin to land where they weren't meant to. */
function controlPenalty({ fallMs, columns, spawn, board }: ProfiledLevel): number {
  // Maps 2 to 16 cells a second onto 0 to 1; 16 is what the shortest `fallMs` of 62.5 gives. At
  // 179 ms the speed is about 0.26, below the 0.42 where haste begins.
  const speed = clamp((1000 / fallMs - 2) / 14, 0, 1);
  const diversity = clamp(spawn.effectiveDiversity / (2.2 * columns), 0, 1);
  // The `Math.max` is needed because a negative base with a fractional exponent gives `NaN`.
  const haste = (Math.max(0, speed - 0.42) / 0.58) ** 1.55;
  // With the layout penalty capped at 1.45, the factor stays below 1.3.
  return 1 + haste * (0.08 + 0.1 * board.layoutPenalty + 0.07 * diversity);
}

/** One piece, from spawn to rest. */
function cadenceSeconds({ fallMs, board }: ProfiledLevel, { planning, settle }: Band): number {
  const speed = 1000 / fallMs;
  const distance = board.meanFallDistance;
  // The piece keeps falling during the thought, so only the remaining way is dropped fast. Over 13
  // cells at 179 ms, 0.7 s of planning covers 3.9 cells and the other 9.1 take 0.32 s: with 0.15 s
  // to settle, about 1.17 s.
  const plannedDrop = planning + Math.max(0, distance - speed * planning) / FAST_DROP_CELLS_PER_SECOND;
  // A piece that lands by itself before the thought is over takes just its natural fall.
  return Math.max(0.35, Math.min(distance / speed, plannedDrop) + settle);
}

export function estimateEditorLevelTime(input?: LevelTimeInput | null): LevelTimeEstimate {
  const given = normalizeInput(input);
  // Leaves early with zeros, as `secondsForBand` would give at least 1.
  if (given.missions.length === 0) return uniformEstimate(0);

  const spawn = spawnProfile(given);
  // The board comes after the spawn odds because falling obstacles add to its layout penalty.
  const level = { ...given, spawn, board: boardProfile(given, spawn) };
  const generic = genericMissionWork(level);
  const specific = specificMissionWork(level);
  const combo = comboMissionWork(level);
  // Specials at 100 % leave no room for symbols, though their tenths may add up to a hair less.
  const fallsWithoutLinks = spawn.direct.size > 0 && sum(spawn.generic.values()) < 1e-9;
  // `specific` is null when a named block can't fall. Whichever condition applies, its component
  // is reported as infinite.
  if (!specific || fallsWithoutLinks) return uniformEstimate(Infinity, generic.mean, combo.mean);

  const total = mergeOverlapping(mergeOverlapping(generic, combo, 0.38), specific, 0.2);
  const { mean, variance, minimum, waves } = slowedBy(total, controlPenalty(level));
  const deviation = Math.sqrt(variance);
  // A lucky run, yet not below the minimum of pieces that the work needs.
  const fastTurns = Math.max(minimum, 0.9 * (mean - 0.82 * deviation));
  // The minimum may lie above the mean, so the slower marks are held to at least the fast turns.
  const turnsAt = (deviations: number): number => Math.max(fastTurns, mean + deviations * deviation);
  const secondsForBand = (band: Band, turns: number): number =>
    Math.max(1, Math.round(turns * cadenceSeconds(level, band) + waves * band.wave));

  const fastSeconds = secondsForBand(BANDS.fast, fastTurns);
  const missionSeconds = Math.max(fastSeconds, secondsForBand(BANDS.target, turnsAt(0.12)));
  // Rounds to the nearest step, so the free play varies: 29 s leads to 44 and a limit of 45, while
  // 36 s leads to 51 and 45 as well, leaving 9 s.
  const targetSteps = Math.round((missionSeconds + TIGHT_FREE_PLAY_SECONDS) / TARGET_TIME_STEP_SECONDS);
  // The later marks keep a fixed distance from the mission mark at the least: 29 s gives no less
  // than 74 and 119. The target is at most 22.5 s past it, so the order holds.
  return {
    feasible: true,
    fastSeconds,
    missionSeconds,
    targetSeconds: targetSteps * TARGET_TIME_STEP_SECONDS,
    comfortableSeconds: Math.max(
      missionSeconds + GENEROUS_FREE_PLAY_SECONDS,
      secondsForBand(BANDS.comfortable, turnsAt(0.72)),
    ),
    abundantSeconds: Math.max(
      missionSeconds + VERY_GENEROUS_FREE_PLAY_SECONDS,
      secondsForBand(BANDS.abundant, turnsAt(1.35)),
    ),
    expectedTurns: toTenths(mean),
    deviationTurns: toTenths(deviation),
    components: {
      generic: toTenths(generic.mean),
      specific: toTenths(specific.mean),
      combo: toTenths(combo.mean),
    },
  };
}

/** A limit of 0 is no limit. */
export function editorTimeTierForEstimate(
  availableSeconds: unknown,
  estimate: LevelTimeEstimate | null | undefined,
): TimeTier {
  // A negative limit becomes 0 and so counts as none.
  const available = Math.max(0, finiteOr(availableSeconds, 0));
  // Must come before the test for 0, or a level that can't be done would pass as very generous
  // without a limit.
  if (!estimate?.feasible) return 'insufficient';
  if (available === 0) return 'veryGenerous';
  if (available < estimate.fastSeconds) return 'insufficient';
  if (available < estimate.targetSeconds) return 'scarce';
  if (available < estimate.comfortableSeconds) return 'tight';
  return available < estimate.abundantSeconds ? 'generous' : 'veryGenerous';
}
