/*
 * Draws the goals of a duel's level from the match's seed and turns them into missions. The
 * targets depend solely on the arguments, so players with equal seed, round, level and ranges get
 * equal goals without exchanging them. Both numbers are drawn whatever the objective, which
 * decides afterwards which of them become missions.
 */
import { seededRandom } from '../../rules/seeded-random';
import type { ActiveLevelConfig } from '../launch/types';
import type { Mission } from '../outcome/types';
import { seedFromText } from '../piece/versus-random';

export type DuelObjective = 'points' | 'combos' | 'mixed';

/** Points come in steps of 500. */
export interface DuelRanges {
  duelPointsMin: number;
  duelPointsMax: number;
  duelCombosMin: number;
  duelCombosMax: number;
}

export interface DuelTargets {
  points: number;
  combos: number;
}

const POINT_STEP = 500;

/** What a level of a duel asks for: the same for every player, since each draws it from the match's seed. */
export function duelMissionTargets({
  pieceSeed,
  pieceRound,
  config,
  ranges,
}: {
  pieceSeed: number;
  pieceRound: number;
  config: Partial<Pick<ActiveLevelConfig, 'worldKey' | 'globalLevel' | 'level'>>;
  ranges: DuelRanges;
}): DuelTargets {
  const { worldKey, globalLevel, level } = config;
  // Each part changes the draw, so a new round or level gets new goals. The order of the parts
  // must stay the same for all players.
  const key = [pieceSeed, pieceRound, worldKey, globalLevel, level, 'duel-missions'].join(':');
  const random = seededRandom(seedFromText(key));
  // The 1 makes the upper bound reachable: 1000 to 2500 has 4 steps, and a draw of 0.5 picks step
  // 2, that is 2000 points.
  const pointSteps = (ranges.duelPointsMax - ranges.duelPointsMin) / POINT_STEP + 1;
  const comboSteps = ranges.duelCombosMax - ranges.duelCombosMin + 1;
  return {
    points: ranges.duelPointsMin + Math.floor(random() * pointSteps) * POINT_STEP,
    combos: ranges.duelCombosMin + Math.floor(random() * comboSteps),
  };
}

export function buildDuelMissions({
  targets,
  objective,
  nextUid,
}: {
  targets: DuelTargets;
  objective: DuelObjective;
  nextUid(): number;
}): Mission[] {
  // A mixed objective yields both missions, the score first; each takes a fresh uid.
  const missions: Mission[] = [];
  if (objective !== 'combos') {
    missions.push({ kind: 'score', count: targets.points, completed: 0, _uid: nextUid() });
  }
  if (objective !== 'points') {
    missions.push({ kind: 'duel_combo', count: targets.combos, completed: 0, _uid: nextUid() });
  }
  return missions;
}
