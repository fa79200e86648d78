/**
 * What the page and the DOS program must agree on. The program is compiled from this very file, so it holds
 * nothing but whole numbers. Each magic is its four bytes read as one little-endian number.
 */

export const CLASSIC_WORLDS = 4;
export const CLASSIC_MAX_LEVELS = 64;
export const CLASSIC_DEFAULT_SPEED = 50;
export const CLASSIC_COLUMNS = 8;
export const CLASSIC_ROWS = 10;
export const CLASSIC_MAX_SCORE = 50_000_000;

export const TILE_EMPTY = 0;
export const TILE_SKULL = 9;
export const TILE_BOMB = 13;
export const TILE_GIFT = 22;
export const TILE_STONE = 23;
export const TILE_ICE = 24;
export const TILE_BRICK = 25;
export const TILE_POTION = 26;
export const TILE_RANDOM = 255;

/** LEVELS.DAT: "QVL1". */
export const LEVELS_MAGIC = 0x314c5651;
export const LEVELS_HEADER_BYTES = 20;
export const LEVEL_ENTRY_BYTES = 168;

/** QX3.DAT: "QX3", version 1. */
export const SETTINGS_MAGIC = 0x01335851;
export const SETTINGS_BYTES = 22;
export const SETTINGS_CHECK_MASK = 0x5133;

/** HISCORES.DAT. */
export const HIGH_SCORE_ROWS = 5;
export const HIGH_SCORES_MAX_BYTES = 8192;

/** QVRECS.DAT: "QVR" and the version. */
export const RECORD_V1_MAGIC = 0x01525651;
export const RECORD_V1_BYTES = 30;
export const RECORD_V2_MAGIC = 0x02525651;
export const RECORD_V2_BYTES = 40;
export const RECORD_CHECK_MASK = 0x93c5;

/** QVFIN.DAT: "QVF" and the version. */
export const FINISH_V2_MAGIC = 0x02465651;
export const FINISH_V2_BYTES = 16;
export const FINISH_V3_MAGIC = 0x03465651;
export const FINISH_V3_BYTES = 26;
export const FINISH_CHECK_MASK = 0x6e2b;

/** Why a game ended. A game that was won has none. */
export const CAUSE_NONE = 0;
export const CAUSE_TIMEOUT = 1;
export const CAUSE_SKULL = 2;
export const CAUSE_OVERFLOW = 3;
