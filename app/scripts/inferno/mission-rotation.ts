/*
 * Draws missions for the boss fight by weight, one at a time, against those already in play. A
 * table of rows is spread into single options, each with a goal, a count and its share of the
 * row's weight. fittingOptions() removes what would be too hard or a repeat beside the active
 * missions, and next() draws from the rest. initial() builds the first set by calling next() with
 * its own growing list, so the same limits hold from the start.
 */
import type { BlockType } from '../game/board/types';
import type { Mission, MissionKind, MissionLinkSize } from '../game/outcome/types';
import type { RandomSource } from '../rules/seeded-random';
import { drawShare } from './chance';

const INFERNO_MISSION_COUNT = 5;

/**
 * With this many medium or hard missions in play, the next one has to be easy.
 */
const MOST_NOT_EASY = 2;
const LAST_MISSION_TYPE = 15;

type Tier = 'easy' | 'medium' | 'hard';

interface MissionType {
  kind: MissionKind;
  linkSize?: MissionLinkSize;
  comboSize?: number;
  counts: readonly number[];
  /** Shared among everything that the row can become. */
  weight: number;
}

/**
 * The weights are relative and add up to 102. Rows that are ruled out leave the sum, so the others
 * become likelier.
 */
const MISSION_TYPES: readonly MissionType[] = [
  { kind: 'any', counts: [2, 3], weight: 16 },
  { kind: 'simple', counts: [2, 3, 4, 5, 6, 7, 8], weight: 24 },
  { kind: 'double', counts: [2, 3, 4], weight: 16 },
  { kind: 'triple', counts: [1, 2, 3], weight: 4 },
  { kind: 'block', linkSize: 'any', counts: [1], weight: 10 },
  { kind: 'block', linkSize: 'simple', counts: [1, 2, 3], weight: 14 },
  { kind: 'block', linkSize: 'double', counts: [1], weight: 6 },
  { kind: 'block', linkSize: 'triple', counts: [1], weight: 2 },
  { kind: 'combo', comboSize: 2, counts: [1, 2, 3], weight: 7 },
  { kind: 'combo', comboSize: 3, counts: [1], weight: 3 },
];

type Goal = Pick<Mission, 'kind' | 'linkSize' | 'comboSize' | 'blockIdx' | 'count'>;

interface Option {
  goal: Goal;
  weight: number;
}

function tierOf({ kind, linkSize, comboSize = 0 }: Goal): Tier {
  if (kind === 'triple') return 'hard';
  if (kind === 'combo') return comboSize >= 3 ? 'hard' : 'medium';
  if (kind === 'block') return linkSize === 'double' || linkSize === 'triple' ? 'hard' : 'easy';
  return kind === 'double' ? 'medium' : 'easy';
}

/** Two missions with the same key ask for the same thing. */
function keyOf({ kind, linkSize, blockIdx, comboSize }: Goal): string {
  // The count is left out on purpose of the key: three simple links and five simple links are
  // alike.
  if (kind === 'block') return `block:${linkSize}:${blockIdx}`;
  return kind === 'combo' ? `combo:${comboSize}` : kind;
}

function optionsOf({ counts, weight, ...row }: MissionType, blockTypes: readonly BlockType[]): Option[] {
  const goals: Omit<Goal, 'count'>[] =
    row.kind === 'block' ? blockTypes.map((blockIdx) => ({ ...row, blockIdx })) : [row];
  // A row keeps its weight however many options it yields: weight 14 with 3 counts and 7 symbols
  // gives 21 options of about 0.67 each. Without symbols a block row yields no options at all.
  const share = weight / counts.length / goals.length;
  return goals.flatMap((goal) => counts.map((count) => ({ goal: { ...goal, count }, weight: share })));
}

export interface InfernoMissionRotationDeps {
  random: RandomSource;
  nextUid(): number;
  /** The symbols that a mission may name. */
  eligibleBlockTypes(): readonly BlockType[];
}

export interface InfernoMissionRotation {
  initial(): Mission[];
  /** One that fits beside those in play. */
  next(active: readonly Mission[]): Mission;
}

/** Draws the boss's missions: never too many hard ones at once, and no two alike. */
export function createInfernoMissionRotation(deps: InfernoMissionRotationDeps): InfernoMissionRotation {
  function fittingOptions(active: readonly Goal[]): Option[] {
    const blockTypes = [...new Set(deps.eligibleBlockTypes())].filter(
      (type) => Number.isInteger(type) && type >= 0 && type <= LAST_MISSION_TYPE,
    );
    const tiers = active.map(tierOf);
    const onlyEasy = tiers.filter((tier) => tier !== 'easy').length >= MOST_NOT_EASY;
    // A single hard mission in play rules out a second one, even while another medium one may
    // still come.
    const noHard = tiers.includes('hard');
    const allowed = MISSION_TYPES.flatMap((row) => optionsOf(row, blockTypes)).filter(({ goal }) => {
      const tier = tierOf(goal);
      return tier === 'easy' || (!onlyEasy && !(noHard && tier === 'hard'));
    });
    const used = new Set(active.map(keyOf));
    const fresh = allowed.filter(({ goal }) => !used.has(keyOf(goal)));
    // When everything allowed is already in play, a repeat is better than nothing. The difficulty
    // limits still hold.
    return fresh.length > 0 ? fresh : allowed;
  }

  function next(active: readonly Mission[]): Mission {
    const options = fittingOptions(active);
    // Walks along the options until the drawn amount is used up. With all of them open, 17 passes
    // the two of 'any' at 8 each, leaving 1, and the next option, two simple links at 24 / 7,
    // takes it below 0. If rounding leaves a rest at the end, the last option is taken.
    let left = drawShare(deps.random) * options.reduce((sum, { weight }) => sum + weight, 0);
    const drawn =
      options.find(({ weight }) => {
        left -= weight;
        return left < 0;
      }) ?? options.at(-1)!;
    return { ...drawn.goal, completed: 0, _uid: deps.nextUid() };
  }

  return {
    initial() {
      const missions: Mission[] = [];
      while (missions.length < INFERNO_MISSION_COUNT) missions.push(next(missions));
      return missions;
    },
    next,
  };
}
