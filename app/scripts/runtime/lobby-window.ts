import type { Challenge } from '../rules/wire/challenge';
import type { VersusChallenges } from '../versus/challenges/challenge-types';
import type { VersusLobby } from '../versus/lobby/lobby-types';
import type { VersusStream } from '../versus/stream/stream-types';
import type { RuntimeWindow } from './runtime-environment-types';

/** All of `Sure`, and perhaps the rest. */
type AtLeast<Whole, Sure extends keyof Whole> = Pick<Whole, Sure> & Partial<Whole>;

/** A bot's hosts no bots, so nothing comes to it from them. */
export type PublishedStream = AtLeast<VersusStream, Exclude<keyof VersusStream, `receiveBot${string}`>>;

/** A bot's and the trailer's have only what playing a match takes. */
export interface PublishedChallenges
  extends AtLeast<
    Omit<VersusChallenges, 'match' | 'worlds'>,
    'serverNow' | 'handleGamepad' | 'closeControls'
  > {
  readonly match: AtLeast<VersusChallenges['match'], 'canPlay' | 'eliminate' | 'leave' | 'visible'>;
  readonly worlds: AtLeast<VersusChallenges['worlds'], 'reportFinish' | 'reportLevel'>;
}

/** A bot's has only some of the operations, and so has the page's until online play is loaded. */
export interface PublishedLobby extends Partial<Omit<VersusLobby, 'challenges' | 'stream'>> {
  readonly stream?: PublishedStream;
  readonly challenges?: PublishedChallenges;
}

/** Every game finds its lobby on its own window, once it is there. */
export const publishedLobby = (
  window: Pick<RuntimeWindow, 'QuorravelVersusLobby'>,
): PublishedLobby | null | undefined => window.QuorravelVersusLobby;

export const lobbyChallenges = (window: RuntimeWindow): PublishedChallenges | undefined =>
  publishedLobby(window)?.challenges;

/** The match being played, as the server told it last. */
export const activeChallenge = (window: RuntimeWindow): Challenge | null =>
  window.QuorravelActiveChallenge ?? null;

/** The stream between the players of a match. */
export const matchStream = (window: RuntimeWindow): PublishedStream | undefined =>
  publishedLobby(window)?.stream;

/** For a match that was left: its channels close, and a result that comes later is an old one that ends nothing. */
export function forgetMatch(window: RuntimeWindow): void {
  matchStream(window)?.reset();
  window.QuorravelActiveChallenge = null;
}

/** Whether the banner with the friends who are online is on screen. */
export const onlineFriendsVisible = (window: RuntimeWindow): boolean =>
  publishedLobby(window)?.onlineFriendsVisible?.() ?? false;

/** Who the screen calls "you": in the trailer's matches its own player, else whoever is signed in. */
export const shownPlayerId = (
  window: RuntimeWindow,
  user: { sub: string } | null | undefined,
): string | undefined => (window.QuorravelTrailerPlayer ?? user)?.sub;
