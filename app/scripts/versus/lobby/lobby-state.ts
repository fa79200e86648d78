import type { CommunityContent } from '../../community/match-content';
import type { Challenge, ChallengeGameMode } from '../../rules/wire/challenge';
import type { Relationship, SocialView } from '../../rules/wire/social';
import type { ControlPress } from '../control-press';
import type { LobbyPlayer, LobbyUser, RoomView } from './lobby-types';
import type { VersusLobbyView } from './view/lobby-view';

/** What several of the lobby's controllers share. What only one needs, that one keeps. */
export interface LobbyState {
  released: boolean;
  open: boolean;
  experienceMode: ChallengeGameMode;
  /** The layer that covers the lobby until the account is accepted. */
  preparation: 'none' | 'waiting' | 'failed';
  selectedContent: CommunityContent | null;
  activeMatch: Challenge | null;
  /** Stands in for the signed-in player during a video capture. */
  capturePlayer: LobbyUser | null;
  /** The service refused the credentials. */
  authRequired: boolean;

  /** Mounted from opening until a moment after closing. */
  screen: VersusLobbyView | null;
  view: SocialView;
  roomView: RoomView;
  /** A press on the mounted screen's controls. */
  press: ControlPress | null;

  readonly cache: Map<string, LobbyPlayer>;
  /** Players with a friend action under way. */
  readonly pending: Set<string>;
  incoming: number;
  outgoing: number;
  /** -1 until known. */
  socialRevision: number;
  relationships: ReadonlyMap<string, Relationship> | null;

  // An answer is dropped when a counter has moved since its request.
  /** Another account, new credentials, or the release. */
  accountEpoch: number;
  /** A change of friendships began or ended. */
  changeEpoch: number;
  /** The screen was shown, closed or released. */
  lobbyRunEpoch: number;
}

export const createLobbyState = (): LobbyState => ({
  released: false,
  open: false,
  experienceMode: 'versus',
  preparation: 'none',
  selectedContent: null,
  activeMatch: null,
  capturePlayer: null,
  authRequired: false,
  screen: null,
  view: 'public',
  roomView: 'guests',
  press: null,
  cache: new Map(),
  pending: new Set(),
  incoming: 0,
  outgoing: 0,
  socialRevision: -1,
  relationships: null,
  accountEpoch: 0,
  changeEpoch: 0,
  lobbyRunEpoch: 0,
});

export const isCoop = (state: LobbyState): boolean => state.experienceMode === 'coop';
