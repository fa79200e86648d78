import { NORMAL_BLOCK_COUNT } from '../../rules/block-table';

/** The world of every survival run. */
export const SURVIVAL_WORLD_REF = Object.freeze({ worldId: 'survival', key: 'survival' });

export const SURVIVAL_INITIAL_TIME_MS = 480000;
export const SURVIVAL_MATCH_POINTS_PER_LEVEL = 25;
export const SURVIVAL_INITIAL_STANDARD_TYPES = 8;

/** More symbols than these, and the eye loses the pairs. */
const MAX_STANDARD_TYPES = Math.min(14, NORMAL_BLOCK_COUNT);
const LEVELS_PER_STANDARD_TYPE = 4;

/** How many standard symbols fall on a survival level. */
export const survivalStandardTypes = (level: number): number =>
  Math.min(
    MAX_STANDARD_TYPES,
    SURVIVAL_INITIAL_STANDARD_TYPES + Math.floor(Math.max(0, level - 1) / LEVELS_PER_STANDARD_TYPE),
  );
