// What the editor lets a designer make, and the service lets him store. Lengths are UTF-16 units.

export const EDITOR_MIN_WORLD_LEVELS = 3;
export const EDITOR_MAX_WORLD_LEVELS = 50;
export const WORLD_NAME_MAX_LENGTH = 18;
export const WORLD_DESCRIPTION_MAX_LENGTH = 180;

export const LEVEL_TITLE_MAX_LENGTH = 32;
export const LEVEL_HINT_MAX_LENGTH = 64;
export const MAX_LEVEL_MISSIONS = 5;

export const LEVEL_RANGES = {
  fallMs: { min: 63, max: 500 },
  timeMs: { min: 0, max: 600_000 },
  comboSize: { min: 2, max: 10 },
} as const;

/** The speed and the time that the editor shows for a level without its own. */
export const UNTOUCHED_LEVEL = { fallMs: LEVEL_RANGES.fallMs.max, timeMs: 180_000 } as const;

/** A save may raise its world's revision by this much, to be known by it. */
export const MAX_REVISION_STEP = 1_000_000;

export const MIN_CAMPAIGN_WORLDS = 2;
export const MAX_CAMPAIGN_WORLDS = 16;
export const CAMPAIGN_ENDING_MAX_LENGTH = 250;
