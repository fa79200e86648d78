import type { Challenge } from '../rules/wire/challenge';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import type { VersusChallenges } from './challenges/challenge-types';
import type { VersusLobby } from './lobby/lobby-types';
import type { VersusStream } from './stream/stream-types';

/** Every game finds its lobby on its own window, once it is there. A bot's has only some of the operations. */
export const publishedLobby = (window: RuntimeWindow): Partial<VersusLobby> | null | undefined =>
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
