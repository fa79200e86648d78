import { clamp, sum } from '../numbers';
import type { ReadySpots } from './board-profile';
import type { LinkKind } from './input';
import { LINK_SIZE, mergeSerial, NO_WORK, type ProfiledLevel, type Work } from './work';

// Missions that name their block.

/** The share of a target's arrivals that end up in the link asked for. */
const BASE_EFFICIENCY = { simple: 0.97, air: 0.76, double: 0.84, triple: 0.7, any: 0.88 };

interface TargetMission {
  linkSize: LinkKind;
  count: number;
}

interface TargetPlan {
  groups: number;
  /** Blocks in all the links. */
  units: number;
  /** So many of them may lie on the board already: the last of each link must fall. */
  creditCap: number;
}

/** A link of k blocks counts k − 1, so links of four are the cheapest way. */
export function anyTargetPlan(count: number): TargetPlan {
  const groups = Math.ceil(count / 3);
  return { groups, units: count + groups, creditCap: count };
}

function targetPlan({ linkSize, count }: TargetMission): TargetPlan {
  if (linkSize === 'any') return anyTargetPlan(count);
  const size = LINK_SIZE[linkSize];
  return { groups: count, units: size * count, creditCap: (size - 1) * count };
}

function readyWeight(spots: ReadySpots | undefined, linkSize: LinkKind): number {
  if (!spots || linkSize === 'air') return 0;
  return linkSize === 'any' ? Math.max(spots.simple, spots.double, spots.triple) : spots[linkSize];
}

/** Null when the target never falls. */
function targetTimeline(level: ProfiledLevel, target: string, missions: TargetMission[]): Work | null {
  const { spawn, board, columns } = level;
  const chance = spawn.targetProbability(target);
  if (chance <= 0.000001) return null;

  const room = clamp((columns - 8) * 0.012, -0.05, 0.05) - 0.075 * board.layoutPenalty;
  const plans = missions.map((mission) => {
    const plan = targetPlan(mission);
    const ready = Math.min(plan.groups, readyWeight(board.patternByType.get(target), mission.linkSize));
    const efficiency = clamp(
      BASE_EFFICIENCY[mission.linkSize] + room + (0.13 * ready) / plan.groups,
      0.48,
      0.99,
    );
    return { ...plan, ready, usedUnits: efficiency * plan.units };
  });
  const total = (field: keyof (typeof plans)[number]): number => sum(plans.map((plan) => plan[field]));

  const onBoard = (board.reservoir.get(target) ?? 0) + 0.34 * board.wildcardReservoir;
  const missing = total('units') - Math.min(total('creditCap'), onBoard);
  const triggerFloor = Math.max(1, total('groups') - 0.15 * total('ready'));
  const arrivals = Math.max(triggerFloor, missing) / (total('usedUnits') / total('units'));
  return {
    mean: arrivals / chance,
    variance: (arrivals * (1 - chance)) / chance ** 2,
    minimum: Math.max(total('groups'), arrivals),
    waves: total('groups'),
  };
}

/** The targets are collected side by side, so the slowest sets the pace. Null when one of them never falls. */
export function specificMissionWork(level: ProfiledLevel): Work | null {
  const missions = level.missions.filter((mission) => mission.kind === 'block');
  const timelines: Work[] = [];
  for (const target of new Set(missions.map(({ blockIdx }) => blockIdx).filter(Boolean))) {
    const timeline = targetTimeline(
      level,
      target,
      missions.filter(({ blockIdx }) => blockIdx === target),
    );
    if (!timeline) return null;
    timelines.push(timeline);
  }
  const [dominant = NO_WORK, ...rest] = timelines.sort((a, b) => b.mean - a.mean);
  const others = mergeSerial(rest);
  return {
    mean: dominant.mean + 0.12 * others.mean,
    variance: dominant.variance + 0.18 ** 2 * others.variance,
    minimum: Math.max(0, ...timelines.map(({ minimum }) => minimum)),
    waves: dominant.waves + others.waves,
  };
}
