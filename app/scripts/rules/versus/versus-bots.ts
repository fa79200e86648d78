/**
 * Holds the fixed, frozen table of computer rivals, one for each level, whose ids join a shared
 * prefix to the level, as in "bot:expert".
 */
export type VersusBotLevel = 'beginner' | 'intermediate' | 'expert';

export interface VersusBot {
  readonly id: string;
  /** The same in every language. */
  readonly name: string;
  readonly level: VersusBotLevel;
  /** Fixed: no match changes it. */
  readonly elo: number;
  readonly avatar: string;
}

const BOT_ID_PREFIX = 'bot:';

const bot = (level: VersusBotLevel, name: string, elo: number): VersusBot =>
  Object.freeze({ id: BOT_ID_PREFIX + level, name, level, elo, avatar: `assets/bot_${level}.jpg` });

/** Lowest level first. */
export const VERSUS_BOTS: readonly VersusBot[] = Object.freeze([
  bot('beginner', 'Bip-Bop Jr.', 600),
  bot('intermediate', 'R2-DUEL2', 1200),
  bot('expert', 'HAL 9001', 3000),
]);

/**
 * Null for an id outside the table, including one that merely has the prefix.
 */
export const versusBot = (id: unknown): VersusBot | null =>
  VERSUS_BOTS.find((entry) => entry.id === id) ?? null;

/**
 * Tests the prefix alone, so "bot:other" passes here although versusBot finds nothing.
 */
export const isBotId = (id: unknown): boolean => typeof id === 'string' && id.startsWith(BOT_ID_PREFIX);
