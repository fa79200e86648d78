import type { CoopChallenge } from '../../achievements/coop-completion';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';

/** The online match that this game belongs to. */
export interface OnlineMatch {
  /** Reports the player's loss. False when he can't lose any more. */
  eliminate?(action: string, cause?: string): boolean;
  /** With `notify` a match that still runs counts as given up. */
  leave(options: { notify?: boolean; cause?: string }): unknown;
  /** Whether its result shows. */
  visible?(): boolean;
}

/** What the online lobby publishes on the page. */
export interface MatchLobby {
  challenges?: { match?: OnlineMatch | null };
  open(options?: { mode?: 'coop' }): unknown;
}

interface ChallengePlayer {
  id?: string | number;
  name?: string;
}

/** The match under way, as the server last told of it. */
export interface ActiveChallenge extends CoopChallenge {
  host?: ChallengePlayer | null;
  participants?: readonly ChallengePlayer[];
}

export const findMatchLobby = (window: RuntimeWindow): MatchLobby | undefined =>
  window.QuorravelVersusLobby as MatchLobby | undefined;

export const findOnlineMatch = (window: RuntimeWindow): OnlineMatch | null | undefined =>
  findMatchLobby(window)?.challenges?.match;

export const findActiveChallenge = (window: RuntimeWindow): ActiveChallenge | null | undefined =>
  window.QuorravelActiveChallenge as ActiveChallenge | null | undefined;

/** The name that a player carries in the match. */
export function challengePlayerName(
  challenge: ActiveChallenge | null | undefined,
  playerId: unknown,
): string | undefined {
  const players = [challenge?.host, ...(challenge?.participants ?? [])];
  return players.find((player) => player && String(player.id) === String(playerId))?.name;
}
