/**
 * Decides whether a finished game earns the co-op achievement. Cheap checks on the player's own
 * game come first, then the shared game's mode, state and players; only if all hold is the award
 * passed on. A cause outside this set, such as a disconnect, earns nothing.
 */
const FINISHING_CAUSES: ReadonlySet<string> = new Set(['overflow', 'timeout', 'skull', 'complete']);
const BOT_PREFIX = 'bot:';

export interface AchievementRuntime {
  award(id: string): unknown;
}

/** A shared game as the server last told of it. */
export interface CoopChallenge {
  state?: string;
  gameMode?: string;
  match?: { players?: readonly { id?: string | number; status?: string }[] } | null;
}

export interface CoopCompletion {
  achievements: AchievementRuntime;
  cause: string;
  challenge: CoopChallenge | null | undefined;
  playerId: string | number | null | undefined;
  isCoop: boolean;
  isAdmin: boolean;
}

/** Rewards two people who have played a co-op game to its end together. */
export function awardCoopCompletion(completion: CoopCompletion): unknown {
  const { achievements, cause, challenge, isCoop, isAdmin } = completion;
  if (!isCoop || isAdmin || !FINISHING_CAUSES.has(cause)) return false;
  if (challenge?.gameMode !== 'coop' || challenge.state !== 'started') return false;
  const players = challenge.match?.players ?? [];
  // Ids are compared as strings, so 7 and "7" are the same player. A missing id becomes empty and
  // fails the next check.
  const ids = players.map(({ id }) => String(id ?? ''));
  const arePeople = ids.every((id) => id && !id.startsWith(BOT_PREFIX));
  const areAlive = players.every(({ status }) => status === 'alive');
  // Also turns away an empty player list, which passes both `every` checks.
  const areTwo = ids.length === 2 && ids[0] !== ids[1];
  if (!arePeople || !areAlive || !areTwo || !ids.includes(String(completion.playerId ?? ''))) return false;
  return achievements.award('COOP_FIRST_GAME');
}
