/*
 * Estimates the turns for links and combos that may be made of any block. Both kinds start from
 * the wait for a chance collision of equal pieces, price a first success and cheaper repeats, and
 * pass one `Work` per mission to `mergeSerial`. Links have a second way, completing a ready spot
 * on the board, and the quicker of the two counts.
 */
import { clamp, sum } from '../numbers';
import type { ReadySpots } from './board-profile';
import { collisionChance, type SpawnProfile } from './spawn-profile';
import { LINK_SIZE, mergeSerial, type ProfiledLevel, slowedBy, type Work } from './work';

// Missions that any block will do for. Every table goes by the number of blocks in a link.

const GAMMA_ONE_PLUS_INV_SIZE = { 2: 0.886226925452758, 3: 0.892979511569249, 4: 0.906402477055477 };
const FACTORIAL = { 2: 2, 3: 6, 4: 24 };
const REPEAT_COLLISION_FACTOR = { 2: 0.58, 3: 0.71, 4: 0.82 };
const LINK_GEOMETRY_FACTOR = { 2: 1, 3: 1.18, 4: 1.46 };
const CROWDING_FACTOR = { 2: 0.1, 3: 0.18, 4: 0.28 };
const SPREAD_FACTOR = { 2: 0.2, 3: 0.25, 4: 0.31 };

/** The birthday problem: how many pieces fall until some type has come `size` times. */
const collisionFirstTurns = ({ normalized, matchableMass }: SpawnProfile, size: 2 | 3 | 4): number =>
  (GAMMA_ONE_PLUS_INV_SIZE[size] * (FACTORIAL[size] / collisionChance(normalized, size)) ** (1 / size)) /
  matchableMass;

/** Until a piece comes that fits a ready spot; never, without one. */
function genericReadyArrivalTurns({ spawn, board }: ProfiledLevel, kind: keyof ReadySpots): number {
  // However many spots a block has, it adds no more than its own odds.
  const chance = sum(
    [...board.patternByType].map(([id, spots]) => (spawn.generic.get(id) ?? 0) * Math.min(1, spots[kind])),
  );
  // With hardly any chance the wait is infinite, and the `Math.min` in `genericGroupCost` then
  // falls back on links made from nothing.
  return chance > 0.001 ? 1 / Math.min(0.95, chance) : Infinity;
}

function genericGroupCost(level: ProfiledLevel, kind: keyof ReadySpots, links: number): Work {
  const { spawn, board, columns } = level;
  const size = LINK_SIZE[kind];
  // Stays 0 up to 1.45 effective types a column, which is 11.6 types on 8 columns.
  const crowding = Math.max(0, spawn.effectiveDiversity / columns - 1.45);
  const geometry = LINK_GEOMETRY_FACTOR[size] * (1 + crowding * CROWDING_FACTOR[size]);
  const fromNothing = collisionFirstTurns(spawn, size) * geometry * board.layoutMultiplier;
  const fromReadySpot = genericReadyArrivalTurns(level, kind) * geometry + 1.5 * board.layoutPenalty;
  // For pairs among five even types the divisor is 10: a reservoir of 2 saves 20 % of the first
  // link, and from 2.8 on the cap of 28 % holds.
  const headStart = clamp(board.genericReservoir / Math.max(3, spawn.effectiveDiversity * size), 0, 0.28);

  const first = Math.min(fromNothing, fromReadySpot) * (1 - headStart);
  // A repeat can't cost less than the average wait for `size` pieces that link at all.
  const repeat = Math.max(size / spawn.matchableMass, first * REPEAT_COLLISION_FACTOR[size]);
  const repeats = Math.max(0, links - 1);
  const mean = first + repeats * repeat;
  // The minimum takes `size` pieces for the first link and one fewer for each later one: ten pairs
  // need 2 + 9 = 11.
  return {
    mean,
    variance: (mean * SPREAD_FACTOR[size]) ** 2 / Math.max(1, links),
    minimum: size + repeats * (size - 1),
    waves: links,
  };
}

export const genericMissionWork = (level: ProfiledLevel): Work =>
  mergeSerial(
    level.missions.flatMap(({ kind, count }) => {
      if (kind === 'block' || kind === 'combo') return [];
      // The number of links may be a fraction here: a count of 10 is priced as 9.2 pairs.
      if (kind === 'any') return genericGroupCost(level, 'simple', 0.92 * count);
      if (kind === 'air') return slowedBy(genericGroupCost(level, 'simple', count), 1.25);
      return genericGroupCost(level, kind, count);
    }),
  );

export function comboMissionWork({ missions, spawn, board, columns }: ProfiledLevel): Work {
  const diversitySpace = 1 + Math.max(0, spawn.effectiveDiversity / columns - 1.2) * 0.1;
  const pair = collisionFirstTurns(spawn, 2) * diversitySpace * board.layoutMultiplier;
  const combos = missions.filter((mission) => mission.kind === 'combo');
  return mergeSerial(
    combos.map(({ comboSize, count, team }) => {
      const extraWaves = comboSize - 2;
      // A combo of 3 costs 2.55 + 2 ** 1.72, about 5.8 times the wait for a pair.
      const first = pair * (2.55 + (comboSize - 1) ** 1.72);
      // Long combos gain less from repetition: 0.805 of the first for size 3, and the cap of 0.94
      // from size 9 on.
      const repeat = first * clamp(0.78 + 0.025 * extraWaves, 0.78, 0.94);
      const mean = (first + (count - 1) * repeat) * (team ? 1.18 : 1);
      return {
        mean,
        variance: (mean * (0.25 + 0.018 * extraWaves)) ** 2 / count,
        minimum: 2 * comboSize + extraWaves,
        waves: comboSize * count,
      };
    }),
  );
}
