/**
 * Holds the fixed list of achievement ids and derives from it both the id type and the check for
 * ids of unknown origin. The milestones tie some of these ids to a game counter and to the count
 * that earns them.
 */
const WORLDS = [1, 2, 3, 4, 5, 6, 7, 8] as const;

/**
 * The const assertion keeps the literal types, so ofWorlds('WORLD_') adds WORLD_1 to WORLD_8 to
 * AchievementId instead of widening it to string.
 */
const ofWorlds = <Prefix extends string>(prefix: Prefix) =>
  WORLDS.map((world) => `${prefix}${world}` as const);

/** Everything that can be achieved, in the catalogue's order. */
export const ACHIEVEMENT_IDS = [
  'TRIPLE_MATCH',
  'BOMB_BLAST',
  'HOURGLASS',
  'USE_POTION',
  'USE_EARTHQUAKE',
  'SKULL_POTION',
  'SECRET_MATCH',
  'SCORE_100K',
  'SCORE_500K',
  'SCORE_1M',
  'GAMES_1000',
  'GAMES_10000',
  'FIRST_LEVEL',
  ...ofWorlds('WORLD_'),
  'LEGENDARY_MINOTAUR',
  'LEGENDARY_ENT',
  'LEGENDARY_ANUBIS',
  'LEGENDARY_YETI',
  'LEGENDARY_KRAKEN',
  'LEGENDARY_PHOENIX',
  'LEGENDARY_MEDUSA',
  'LEGENDARY_GOLEM',
  'LEGENDARY_LEVIATHAN',
  'LEGENDARY_HUNTER',
  'LEGENDARY_ZIRAROZ',
  'VERSUS_ELO_500',
  'VERSUS_ELO_1000',
  'VERSUS_ELO_2000',
  'VERSUS_ELO_3000',
  ...ofWorlds('VERSUS_WORLD_'),
  'COOP_FIRST_GAME',
  ...ofWorlds('COOP_WORLD_'),
  'SURVIVAL_LEVEL_15',
  'SURVIVAL_LEVEL_30',
  'SURVIVAL_LEVEL_50',
  'ONLINE_WORLD',
  'WORLD_CREATOR',
  'WORLD_ARCHITECT',
  'CLASSIC_PORTAL_1',
  'CLASSIC_PORTAL_2',
  'CLASSIC_PORTAL_3',
  'CLASSIC_PORTAL_4',
  'RETRO_NOSTALGIC',
] as const;

export type AchievementId = (typeof ACHIEVEMENT_IDS)[number];

/**
 * Takes any value: the cast only satisfies the compiler, and what isn't a string is simply not
 * found. WORLD_9 gives false.
 */
export const isAchievementId = (id: unknown): id is AchievementId =>
  ACHIEVEMENT_IDS.includes(id as AchievementId);

/** What the service counts by itself. */
export type GameCounter = 'gamesPlayed' | 'classicGamesFinished';

/** Come with the number of games. The catalogue shows the same targets. */
export const GAME_MILESTONES: readonly {
  id: AchievementId;
  counter: GameCounter;
  /**
   * Reaching it is enough: the 1000th game earns GAMES_1000.
   */
  target: number;
}[] = [
  { id: 'GAMES_1000', counter: 'gamesPlayed', target: 1000 },
  { id: 'GAMES_10000', counter: 'gamesPlayed', target: 10_000 },
  { id: 'RETRO_NOSTALGIC', counter: 'classicGamesFinished', target: 50 },
];
