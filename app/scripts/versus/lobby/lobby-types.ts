import type { PlayerRecord } from '../../auth/identity-types';
import type { CommunityContent } from '../../community/match-content';
import type { QuickMessage } from '../../rules/versus/quick-messages';
import type { VersusRules } from '../../rules/versus/versus-rules';
import type { ChallengeGameMode, ParticipantStatus } from '../../rules/wire/challenge';
import type { Player, PlayerStatus, SocialView } from '../../rules/wire/social';
import type { ClientMessage, QuickMessageMessage, RankUpdateMessage } from '../../rules/wire/socket';
import type { ChallengeBridge, ChallengeEnvironment, VersusChallenges } from '../challenges/challenge-types';
import type { SocialRequestOptions } from '../match/social-request-client';
import type { OnlineAccountState } from '../online-account-types';
import type { VersusStream, VersusStreamBridge } from '../stream/stream-types';

export type LobbyUser = PlayerRecord;
export type RoomView = 'guests' | 'rules' | 'quickMessages';

/** Another player, as far as the lobby knows them: from a snapshot, a notice or a room's participants. */
export interface LobbyPlayer
  extends Pick<Player, 'id' | 'name'>,
    Partial<Omit<Player, 'id' | 'name' | 'status'>> {
  /** Of somebody known only from a cancelled room, the reply. */
  status: PlayerStatus | ParticipantStatus;
}

/** Answers the parsed body; a refusal fails with `status`, `code`, `retryAfterMs` and `rateLimitScope`. */
export type LobbyRequest = (path: string, options?: SocialRequestOptions) => Promise<unknown>;

/** A rival's or a bot's message, in this player's language. */
export interface ReceivedQuickMessage extends Omit<QuickMessageMessage, 'type' | 'text'> {
  text: string;
  local: false;
}

export type BotQuickMessage = Partial<Record<'botId' | 'from' | 'targetId' | 'text' | 'category', unknown>>;

type ForChallenges = Pick<
  ChallengeBridge,
  | 'contentSummary'
  | 'contentName'
  | 'contentImage'
  | 'botScores'
  | 'controlsGuide'
  | 'gameplayActive'
  | 'inMatch'
  | 'isPressUsed'
  | 'worlds'
  | 'onInvitationReceived'
  | 'playDeathSound'
  | 'onWorldStarted'
  | 'onPreaccepted'
  | 'onMatchUpdate'
  | 'onMatchResult'
  | 'onMatchExit'
>;
type ForStream = Pick<
  VersusStreamBridge,
  'botTransport' | 'onBotRank' | 'onAttack' | 'onAttackResult' | 'onAttackNotice'
>;

/** What the lobby needs of the game around it. Every member is read when it is used. */
export interface VersusLobbyBridge extends ForChallenges, ForStream {
  readonly environment: ChallengeEnvironment;
  /** Receives the screen and the friends banner. */
  readonly host: HTMLElement;

  user(): LobbyUser | null;
  /** The online session is valid and the service within reach. Without it, any player counts. */
  authenticated?(): boolean;
  /** Stays "authenticated" while the service is merely out of reach, and so keeps a match alive. */
  accountState(): OnlineAccountState;
  /** False during the splash. */
  operational(): boolean;
  /** Differs after each new credential. */
  authRevision?(): number;
  /** Anything but "playing" means available. */
  activity(): string;
  language(): string;
  displayName(): string;
  profileElo(): number;
  request: LobbyRequest;
  onAuthRejected(): void;
  /** Runs the sign-in; true when an online session is ready. */
  authenticate(returnFocus: HTMLElement | null): boolean | Promise<boolean>;
  onIncomingCountChange(count: number): void;

  rulePreferences(): Partial<VersusRules> | null | undefined;
  onRulePreferencesChange(rules: VersusRules): void;
  quickMessages(mode: ChallengeGameMode): readonly QuickMessage[] | null | undefined;
  onQuickMessagesChange(messages: QuickMessage[], mode: ChallengeGameMode): void;

  /** Without it there is no friends banner. */
  mainMenuActive?(): boolean;
  onFriendsBannerVisibilityChange?(visible: boolean): void;
  /** Comes back from a solo game, or from wherever the player is. */
  showStartScreen(): void;
  onOpen(): void;
  onClose(): void;
  /** The lobby has closed, and no game begins. */
  onBack(): void;
  releaseFocusWithin(root: HTMLElement): void;
  /** Markup, from the game's own texts. */
  backHint?(): string;

  /** The controller is the input in use. */
  gamepad(): boolean;
  /** The on-screen keyboard is open. */
  keyboardActive(): boolean;
  modalActive(): boolean;
  /** Makes the keyboard the input in use. */
  physicalKeyboard(): void;
  openKeyboard(field: HTMLInputElement): void;
  confirm(): void;
  navigate(): void;
  ruleSelect(): void;

  onQuickMessage(packet: ReceivedQuickMessage): void;
  onRankUpdate(packet: RankUpdateMessage): void;
  onConnectionState(connected: boolean): void;
  onOpponentBoard: VersusStreamBridge['onBoard'];
  onOpponentIntel: VersusStreamBridge['onIntel'];
  onChallengeRulesUpdated(): void;
  onNotificationFocus: ChallengeBridge['onFocus'];
  onChallengeStarted: ChallengeBridge['onStarted'];
  onChallengeRoomActive: ChallengeBridge['onRoomActive'];
  /** Without a challenge at the end of a video capture. */
  onMatchEliminated(...challenge: Partial<Parameters<ChallengeBridge['onMatchEliminated']>>): void;
}

export interface LobbyOpenOptions {
  mode?: ChallengeGameMode;
  view?: SocialView;
  /** The community world or campaign that the room is bound to. */
  content?: CommunityContent | null;
  /** Leads back to that content when the lobby closes without a game. */
  onClose?: (() => void) | null;
}

/** The way to other players, published as `QuorravelVersusLobby`. */
export interface VersusLobby {
  readonly challenges: VersusChallenges;
  readonly stream: VersusStream;
  /** For the trailer: a lobby of bots without any service. False outside trailer capture. */
  openVideoCapture(player: LobbyUser, onStart: () => unknown, rules?: Partial<VersusRules>): boolean;
  addVideoCaptureBot(id: string): boolean;
  endVideoCapture(): void;
  release(): void;
  mode(): ChallengeGameMode;
  /** False when it wasn't sent. */
  sendRealtime(message: ClientMessage): boolean;
  realtimeConnected(): boolean;
  connected(): boolean;
  onlineFriendsVisible(): boolean;
  /** Open, and waiting for the sign-in. */
  preparing(): boolean;
  setPreparationFailureReason(reason: string): void;
  quickMessages(): QuickMessage[];
  /** By its place on the wheel; true when it went out. */
  sendQuickMessage(index: number | string): boolean;
  /** True when shown. */
  receiveBotQuickMessage(packet: BotQuickMessage | null | undefined): boolean;
  /** Shows the lobby while the account is being checked; false when nobody is signed in. */
  openPreparing(options?: Pick<LobbyOpenOptions, 'mode'>): boolean;
  /** Opens the prepared lobby, or says that the account wasn't accepted. */
  completePreparation(ready: boolean): boolean;
  /** False without an online session, or while a room with other content is hosted. */
  open(options?: LobbyOpenOptions): boolean;
  close(options?: { startingGame?: boolean }): void;
  /** Brings account, socket, challenges and presence up to date. Never fails. */
  syncSession(force?: boolean): Promise<void>;
  /** Tells the others that the player has gone. Before a sign-out: it takes the credential. */
  withdraw(): void;
  /** False while the rules are locked. */
  setRulePreferences(rules: Partial<VersusRules> | null | undefined): boolean;
  /** Answers the messages of the current mode. */
  setQuickMessages(messages: readonly QuickMessage[], mode?: ChallengeGameMode): QuickMessage[];
  refreshLanguage(): void;
}
