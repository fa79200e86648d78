/** The world of every survival run. */
export const SURVIVAL_WORLD_REF = Object.freeze({ worldId: 'survival', key: 'survival' });

export const SURVIVAL_INITIAL_TIME_MS = 480000;
export const SURVIVAL_INITIAL_STANDARD_TYPES = 8;
