/** The world of every survival run. */
export const SURVIVAL_WORLD_REF = Object.freeze({ worldId: 'survival', key: 'survival' });
