/** What the program and `art/classic/` agree on: the order of QX3.ART, its palette, and the places on the screen. */

export const SCREEN_WIDTH = 320;
export const SCREEN_HEIGHT = 200;
export const SCREEN_BYTES = SCREEN_WIDTH * SCREEN_HEIGHT;

// The palette is sixteen ramps, each of sixteen shades from dark to light.
export const GREY = 0x00;
export const RED = 0x10;
export const ORANGE = 0x20;
export const GOLD = 0x30;
export const GREEN = 0x40;
export const TEAL = 0x50;
export const ICE = 0x60;
export const BLUE = 0x70;
export const VIOLET = 0x80;
export const PINK = 0x90;
export const SAND = 0xa0;
export const BONE = 0xb0;
export const CLAY = 0xc0;
export const SLATE = 0xd0;
/** The program turns these two round and round: flames flicker, and the doors' magic flows. */
export const FIRE = 0xe0;
export const MAGIC = 0xf0;

// The file begins with what stays in memory: the palette, two fonts and the tiles of the four worlds.
export const PALETTE_BYTES = 768;
export const FIRST_GLYPH = 32;
export const GLYPHS = 64;
export const GLYPH_WIDTH = 6;
export const GLYPH_HEIGHT = 8;
export const SMALL_FONT_AT = PALETTE_BYTES;
/** Twice as wide and twice as high. */
export const LARGE_FONT_AT = SMALL_FONT_AT + GLYPHS * GLYPH_WIDTH * GLYPH_HEIGHT;
export const TILES_AT = LARGE_FONT_AT + GLYPHS * GLYPH_WIDTH * GLYPH_HEIGHT * 4;
export const TILE_KINDS = 27;
/** A tile fills its cell but for the top row and the left column. */
export const CELL = 16;
export const TILE = 15;
export const SCENES_AT = TILES_AT + 4 * TILE_KINDS * TILE * TILE;

// Whole screens follow. The last three come once for each world.
export const SCENE_NIGHT = 0;
export const SCENE_TITLE = 1;
export const SCENE_PANEL = 2;
export const SCENE_PORTAL = 3;
export const SCENE_SOLO = 7;
export const SCENE_DUEL = 11;

export const BOARD_WIDTH = 8 * CELL + 1;
export const LANE_Y = 18;
export const BOARD_Y = LANE_Y + CELL;
export const SOLO_BOARD_X = 96;
export const DUEL_BOARD_X = 4;
export const DUEL_BOARD_STEP = 183;
/** The middles of the plaques beside a lone board. */
export const SOLO_LEFT_X = 45;
export const SOLO_RIGHT_X = 275;
/** Where those plaques begin, and how far apart they are. */
export const PLAQUE_Y = 18;
export const PLAQUE_STEP = 45;
