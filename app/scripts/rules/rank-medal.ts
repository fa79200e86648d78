const MEDALS = ['🥇', '🥈', '🥉'];

/** The medal of the first three ranks; empty for all others. */
export const rankMedalForRank = (rank: unknown): string => MEDALS[Number(rank) - 1] ?? '';
