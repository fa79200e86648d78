export const DEATHMATCH_MAX_HEALTH = 20000;
/** Every so often the board grows harder. */
export const DEATHMATCH_PROGRESSION_INTERVAL_SECONDS = 60;
/** Steps after which the pieces fall no faster. */
export const DEATHMATCH_MAX_SPEED_MINUTES = 10;
export const DEATHMATCH_INITIAL_STANDARD_TYPES = 8;
export const DEATHMATCH_INITIAL_SPECIAL_TYPES = 6;

/** Below this share of life the heart is heard. */
const CRITICAL_SHARE = 0.2;

export const isCriticalHealth = (health: number, maxHealth: number): boolean =>
  health > 0 && maxHealth > 0 && health / maxHealth < CRITICAL_SHARE;

/** Stands in for a campaign world wherever a deathmatch needs one. */
export interface DeathmatchWorldRef {
  readonly id: string;
  readonly key: string;
  readonly assetKey: string;
  readonly name: string;
  readonly accent: string;
  readonly musicTheme: string;
  readonly levelCount: number;
}

export const DEATHMATCH_WORLD_REF: DeathmatchWorldRef = Object.freeze({
  id: 'deathmatch',
  key: 'deathmatch',
  assetKey: 'deathmatch',
  name: 'Death match',
  accent: '#ef405d',
  musicTheme: 'deathmatch',
  levelCount: 1,
});
