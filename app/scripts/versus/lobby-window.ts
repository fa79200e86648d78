import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import type { MatchChallenge } from './level-advance-types';

/** The lobby's challenges: what it tells the server about a match, and what it shows. */
interface LobbyChallenges {
  serverNow(): number;
  worlds: {
    reportFinish(versusLevel: number): Promise<boolean>;
    reportLevel(versusLevel: number, finalScore: number): Promise<boolean>;
  };
  /** The match that this player is in. */
  match?: { leave(options: { notify: boolean }): unknown };
  /** Tells the match that this player has closed its guide to the controls. */
  closeControls(challenge: MatchChallenge | null): Promise<boolean>;
  /** The controller on the lobby's overlays; true when one of them took the frame. */
  handleGamepad(pad: Gamepad, now: number, edge: (index: number) => boolean): boolean;
}

interface PublishedLobby {
  /** Brings the player's presence up to date; may be refused. */
  syncSession?(force?: boolean): unknown;
  challenges?: { match?: { canPlay(challengeId: string): unknown } };
}

/** The lobby itself, as a game without a match sees it. */
export const publishedLobby = (window: RuntimeWindow): PublishedLobby | null | undefined =>
  window.QuorravelVersusLobby as PublishedLobby | null | undefined;

/** Every game finds its lobby and its match on its own window, once they are there. */
export const lobbyChallenges = (window: RuntimeWindow): LobbyChallenges | undefined =>
  (window.QuorravelVersusLobby as { challenges?: LobbyChallenges } | null | undefined)?.challenges;

export const activeChallenge = (window: RuntimeWindow): MatchChallenge | null =>
  (window.QuorravelActiveChallenge as MatchChallenge | null | undefined) ?? null;

/** The stream between the players of a match. */
export const matchStream = (window: RuntimeWindow): unknown =>
  (window.QuorravelVersusLobby as { stream?: unknown } | null | undefined)?.stream;

/** Whether the banner with the friends who are online is on screen. */
export const onlineFriendsVisible = (window: RuntimeWindow): boolean =>
  (
    window.QuorravelVersusLobby as { onlineFriendsVisible?(): boolean } | null | undefined
  )?.onlineFriendsVisible?.() ?? false;
