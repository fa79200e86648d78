import type { CommunityContent } from '../../community/match-content';
import type { CardPress } from '../../input/card-presses';
import type { VersusRules } from '../../rules/versus/versus-rules';
import type {
  Challenge,
  ChallengeGameMode,
  ContentSelection,
  ControlsGuideFields,
  LastRank,
} from '../../rules/wire/challenge';
import type { Player } from '../../rules/wire/social';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { VersusMatch } from '../match/session/versus-match-types';
import type { VersusWorlds } from './collaborators';

export type ChallengeEnvironment = Omit<RuntimeEnvironment, 'parent' | 'location' | 'fetch' | 'ZUZeziz'>;

export interface ChallengeRequestOptions {
  method?: 'GET' | 'POST';
  signal?: AbortSignal;
  /** Sent as JSON. */
  body?: Record<string, unknown>;
  keepalive?: boolean;
}

export interface MatchActionOptions {
  /** The action's own fields. */
  data?: object;
  keepalive?: boolean;
  signal?: AbortSignal;
}

/** Posts a match action. Answers the snapshot once it is taken in, or nothing when the account changed. */
export type SendMatchAction = (
  action: string,
  challengeId: string,
  options?: MatchActionOptions,
) => Promise<Challenge | undefined>;

/** A world of the campaign, as it is offered for a match. */
export interface ChallengeWorld {
  id: number;
  name: string;
  description?: string | Record<string, string>;
  levelCount: number;
  accent?: string;
  image: string;
}

export type OnlineFriend = Pick<
  Player,
  'id' | 'name' | 'avatar' | 'elo' | 'status' | 'friendship' | 'canInvite' | 'invitationPolicy'
>;

/** What the challenges need of the lobby. */
export interface ChallengeBridge {
  readonly environment: ChallengeEnvironment;
  user(): { sub?: string } | null | undefined;
  /** False ends the account's challenges, so it must stay true through a merely lost request. */
  active(): boolean;
  /** The service no longer takes the player's credential. */
  refused(): boolean;
  language(): string;
  mode(): ChallengeGameMode | null | undefined;
  /** The community content that is selected in the lobby. */
  content(): ContentSelection | null | undefined;
  /** Answers the parsed body; a refusal fails with `status` and `code`. */
  request(path: string, options: ChallengeRequestOptions): Promise<unknown>;
  controlsGuide(mode: ChallengeGameMode): ControlsGuideFields;
  worlds(): readonly ChallengeWorld[];
  /** A versus or co-op game is running. */
  gameplayActive(): boolean;
  /** The player is in a match that he hasn't left yet, be it over. */
  inMatch(): boolean;
  /** What stands before the player uses such a press itself. */
  isPressUsed(press: CardPress): boolean;
  botScores(): Record<string, number>;
  ownRank(): LastRank;
  /** How community content is shown. */
  contentSummary(content: CommunityContent): HTMLElement;
  contentName(content: CommunityContent): string;
  contentImage(content: CommunityContent): string;

  navigate(): void;
  confirm(): void;
  playDeathSound(): void;
  onRulesUpdated?(): void;

  onChange(): void;
  /** With the snapshot when somebody has just declined or left. */
  onSelectionReset(challenge?: Challenge): void;
  /** The first guest has accepted the room that this player hosts. */
  onPreaccepted(challenge: Challenge): void;
  onInvitationReceived(challenge: Challenge): void;
  onRoomActive(active: boolean, challenge: Challenge | null): void;
  onFocus(active: boolean): void;
  /** Launches the first world; the countdown stays on screen until the result settles. */
  onStarted(challenge: Challenge): unknown;
  /** Launches a later world. */
  onWorldStarted(challenge: Challenge): unknown;
  onMatchUpdate(challenge: Challenge): void;
  onMatchEliminated(challenge: Challenge): void;
  onMatchResult(challenge: Challenge): void;
  onMatchExit(challenge: Challenge | null): void;

  selectMode(mode: ChallengeGameMode): void;
  /** Brings the start screen forward and opens the lobby with the friend selected. */
  prepareFriendLobby(friend: OnlineFriend, mode: ChallengeGameMode): boolean | Promise<boolean>;
  /** Whether the friend joined the room; nothing when the lobby is closed. */
  inviteToOpenLobby(friend: OnlineFriend): boolean | null | undefined;
}

/** The player's invitations and rooms. Operations that send answer whether the server took them. */
export interface VersusChallenges {
  /** In the wording of the lobby's mode, whatever the notice shows. */
  t(key: string): string;
  /** The room that this player hosts, until its first world is chosen. */
  hosted(): Challenge | null;
  /** The host's controls must wait. */
  busy(): boolean;
  /** An invitation is on its way. */
  sending(): boolean;
  /** Why the last decision failed, for a few seconds. */
  error(): string;
  connectionError(): string;
  readonly match: VersusMatch;
  readonly worlds: VersusWorlds;
  release(): void;
  /** Reports for a bot that runs here; false when the report is refused before it is sent. */
  botAction(
    botId: string,
    action: string,
    challengeId: string,
    data?: object,
  ): Promise<Challenge | false | undefined>;
  /** Declares this player's world prepared, however often it takes. */
  readyWorld(challenge: Challenge | null): Promise<boolean>;
  /** Tells the match that this player has closed its guide to the controls. */
  closeControls(challenge: Challenge | null): Promise<boolean>;
  /** Invites these players to a new room. */
  send(
    ids: readonly string[],
    participantEmails?: Readonly<Record<string, string>>,
    rules?: Partial<VersusRules> | null,
  ): Promise<boolean>;
  cancel(): Promise<boolean>;
  changePiece(direction: number, challenge?: Challenge | null): Promise<boolean>;
  configure(rules: Partial<VersusRules> | null | undefined): Promise<boolean>;
  start(rules?: Partial<VersusRules> | null): Promise<boolean>;
  remove(targetId: string): Promise<boolean>;
  ready(): Promise<boolean>;
  leave(): Promise<boolean>;
  /** Fetches the inbox now. */
  refresh(): Promise<void>;
  /** Fetches the inbox in a moment. */
  invalidate(): void;
  serverNow(): number;
  /** Follows a change of account. */
  sync(): void;
  refreshLanguage(): void;
  /** Offers to invite a friend who came online; false when this is not the moment, or not the friend. */
  friendOnline(player: (OnlineFriend & { bot?: boolean }) | null | undefined): boolean;
  /** The notice, a room, the result or the world picker has the player's input. */
  focused(): boolean;
  /** True when one of those took the frame. */
  handleGamepad(pad: Gamepad, now: number, edge: (index: number) => boolean): boolean;
}
