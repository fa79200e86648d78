import type { Challenge } from '../rules/wire/challenge';
import type { VersusChallenges } from '../versus/challenges/challenge-types';
import type { VersusLobby } from '../versus/lobby/lobby-types';
import type { VersusStream } from '../versus/stream/stream-types';
import type { RuntimeWindow } from './runtime-environment-types';

/** Every game finds its lobby on its own window, once it is there. A bot's has only some of the operations. */
export const publishedLobby = (
  window: Readonly<Record<string, unknown>>,
): Partial<VersusLobby> | null | undefined =>
  window.QuorravelVersusLobby as Partial<VersusLobby> | null | undefined;

export const lobbyChallenges = (window: RuntimeWindow): VersusChallenges | undefined =>
  publishedLobby(window)?.challenges;

/** The match being played, as the server told it last. */
export const activeChallenge = (window: RuntimeWindow): Challenge | null =>
  (window.QuorravelActiveChallenge as Challenge | null | undefined) ?? null;

/** The stream between the players of a match. */
export const matchStream = (window: RuntimeWindow): VersusStream | undefined =>
  publishedLobby(window)?.stream;

/** Whether the banner with the friends who are online is on screen. */
export const onlineFriendsVisible = (window: RuntimeWindow): boolean =>
  publishedLobby(window)?.onlineFriendsVisible?.() ?? false;

/** Who the screen calls "you": in the trailer's matches its own player, else whoever is signed in. */
export const shownPlayerId = (
  window: RuntimeWindow,
  user: { sub: string } | null | undefined,
): string | undefined => ((window.QuorravelTrailerPlayer as { sub: string } | null | undefined) ?? user)?.sub;
