import type { ActiveLevelConfig } from '../game/launch/types';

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
const SPECIAL_WEIGHTS = {
  skull: 25,
  bomb: 25,
  portal: 10,
  ice: 10,
  sand: 5,
  metal: 5,
  anvil: 5,
  mistery: 5,
  joker: 5,
  brick: 8,
  brick_damaged: 4,
  steel: 4,
  lava: 4,
  woodencrate: 8,
  cursed_statue: 4,
  steampunk_gear: 4,
  black_hole: 4,
} as const;

type SpecialId = keyof typeof SPECIAL_WEIGHTS;

const SPECIAL_IDS = Object.keys(SPECIAL_WEIGHTS) as SpecialId[];

/** One more with every minute. A black hole would end the fight, so it never comes. */
const UNLOCK_ORDER: readonly SpecialId[] = [
  'skull',
  'bomb',
  'ice',
  'sand',
  'mistery',
  'joker',
  'portal',
  'metal',
  'anvil',
  'woodencrate',
  'brick',
  'brick_damaged',
  'cursed_statue',
  'steampunk_gear',
  'steel',
  'lava',
];

/** Which blocks may fall, and how often. */
export type InfernoVariety = Pick<ActiveLevelConfig, 'maxTypes' | 'specialSpawnChance'> & {
  completedMinutes: number;
  allowedSpecials: Record<string, boolean>;
  specialSpawnPercents: Record<string, number>;
};

/**
 * Deals a percentage by weight, in tenths: what is left after rounding down goes to the largest remainders. Whole
 * numbers throughout, so that equal remainders are equal.
 */
function distribute(ids: readonly SpecialId[], totalPercent: number): Record<string, number> {
  const units = Math.round(totalPercent * 10);
  const totalWeight = ids.reduce((sum, id) => sum + SPECIAL_WEIGHTS[id], 0);
  const shares = ids.map((id) => {
    const raw = units * SPECIAL_WEIGHTS[id];
    return { id, units: Math.floor(raw / totalWeight), remainder: raw % totalWeight };
  });
  const left = units - shares.reduce((sum, share) => sum + share.units, 0);
  const byRemainder = [...shares].sort((one, other) => other.remainder - one.remainder);
  for (const share of byRemainder.slice(0, left)) share.units++;
  return Object.fromEntries(shares.map((share) => [share.id, share.units / 10]));
}

function varietyOf(
  elapsedSeconds: number,
  fixedPercents: Partial<Record<SpecialId, number>>,
  specialSpawnChance: number,
): InfernoVariety {
  const completedMinutes = Math.max(0, Math.floor((Number(elapsedSeconds) || 0) / 60));
  const allowed = new Set<SpecialId>([
    ...UNLOCK_ORDER.slice(0, INITIAL_SPECIAL_TYPES + completedMinutes),
    ...(Object.keys(fixedPercents) as SpecialId[]),
  ]);
  const sharing = SPECIAL_IDS.filter((id) => allowed.has(id) && !(id in fixedPercents));
  return {
    completedMinutes,
    maxTypes: Math.min(MAX_STANDARD_TYPES, INITIAL_STANDARD_TYPES + completedMinutes),
    allowedSpecials: Object.fromEntries(SPECIAL_IDS.map((id) => [id, allowed.has(id)])),
    specialSpawnChance,
    specialSpawnPercents: { ...fixedPercents, ...distribute(sharing, SHARED_CHANCE) },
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
