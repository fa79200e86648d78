import type { ActiveLevelConfig } from '../game/launch/types';
import {
  DEATHMATCH_SPECIAL_UNLOCK_ORDER,
  dealTenths,
  SPECIAL_SPAWN_WEIGHTS,
} from '../rules/special-spawn-odds';

const INITIAL_STANDARD_TYPES = 8;
const MAX_STANDARD_TYPES = 16;
const INITIAL_SPECIAL_TYPES = 6;

// In percent of all pieces.
const SPECIAL_CHANCE = 20;
const SKULL_CHANCE = 8;
const BOMB_CHANCE = 4;
const SHARED_CHANCE = 8;
const KO_PORTAL_CHANCE = 30;

/** What can fall, in the order in which shares are dealt and ties are broken. */
const SPECIAL_WEIGHTS = SPECIAL_SPAWN_WEIGHTS.filter(({ id }) => id !== 'hook' && id !== 'board_flip');

/** Which blocks may fall, and how often. */
export type InfernoVariety = Pick<ActiveLevelConfig, 'maxTypes' | 'specialSpawnChance'> & {
  completedMinutes: number;
  allowedSpecials: Record<string, boolean>;
  specialSpawnPercents: Record<string, number>;
};

function varietyOf(
  elapsedSeconds: number,
  fixedPercents: Record<string, number>,
  specialSpawnChance: number,
): InfernoVariety {
  const completedMinutes = Math.max(0, Math.floor((Number(elapsedSeconds) || 0) / 60));
  const allowed = new Set([
    ...DEATHMATCH_SPECIAL_UNLOCK_ORDER.slice(0, INITIAL_SPECIAL_TYPES + completedMinutes),
    ...Object.keys(fixedPercents),
  ]);
  const sharing = SPECIAL_WEIGHTS.filter(({ id }) => allowed.has(id) && !(id in fixedPercents));
  return {
    completedMinutes,
    maxTypes: Math.min(MAX_STANDARD_TYPES, INITIAL_STANDARD_TYPES + completedMinutes),
    allowedSpecials: Object.fromEntries(SPECIAL_WEIGHTS.map(({ id }) => [id, allowed.has(id)])),
    specialSpawnChance,
    specialSpawnPercents: { ...fixedPercents, ...dealTenths(sharing, SHARED_CHANCE * 10) },
  };
}

/** While the boss fights. */
export const infernoVarietyConfiguration = (elapsedSeconds: number): InfernoVariety =>
  varietyOf(elapsedSeconds, { skull: SKULL_CHANCE, bomb: BOMB_CHANCE }, SPECIAL_CHANCE);

/** While it lies knocked out, portals rain: the player has to link them. */
export const infernoKoVarietyConfiguration = (elapsedSeconds: number): InfernoVariety =>
  varietyOf(
    elapsedSeconds,
    { skull: SKULL_CHANCE, bomb: BOMB_CHANCE, portal: KO_PORTAL_CHANCE },
    SPECIAL_CHANCE + KO_PORTAL_CHANCE,
  );
