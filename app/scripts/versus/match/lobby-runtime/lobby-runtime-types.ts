import type { RunMode } from '../../../game/engine/types';
import type { QuickMessage } from '../../../rules/versus/quick-messages';
import type { VersusRules } from '../../../rules/versus/versus-rules';
import type { Challenge, ChallengeGameMode } from '../../../rules/wire/challenge';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { ChallengePauseSession } from '../../challenges/challenge-pause-session';
import type {
  ChallengeEnvironment,
  ChallengeWorld,
  VersusChallenges,
} from '../../challenges/challenge-types';
import type { InterruptedGameSession } from '../../interrupted/session';
import type { VersusLobby, VersusLobbyBridge } from '../../lobby/lobby-types';
import type { IntelPayload } from '../../stream/intel-types';
import type { ToldRank } from '../../stream/live-rank-session';
import type { StreamBotTransport, VersusStream } from '../../stream/stream-types';

type AttackHandlers = Pick<VersusLobbyBridge, 'onAttack' | 'onAttackResult'>;

/** What the bots' host needs of the game of the player who hosts the match. */
export interface BotHostBridge {
  ownerId(): string | undefined;
  connected(): boolean;
  send: VersusLobby['sendRealtime'];
  serverNow(): number;
  /** The host's own board has started, and the portraits are on screen. */
  isMatchShown(): boolean;
  onFrame: VersusStream['receiveBotFrame'];
  onRank(botId: string, rank: ToldRank): unknown;
  onAttack: VersusStream['receiveBotAttack'];
  onAttackResult: VersusStream['receiveBotAttackResult'];
  onAttackNotice: VersusLobbyBridge['onAttackNotice'];
  onQuickMessage: VersusLobby['receiveBotQuickMessage'];
  onAction: VersusChallenges['botAction'];
}

export interface LobbyBotTransport extends StreamBotTransport {
  update(challenge: Challenge): unknown;
  updateOpponentRank(playerId: string, rank: ToldRank): unknown;
  /** By bot id. */
  scores(): Record<string, number>;
  close(): void;
}

/** What the lobby of a bot needs of the bot's own game. */
export interface BotRunnerBridge extends AttackHandlers {
  /** To and from the match's host. */
  channel: {
    send(packet: object): boolean;
    /** Answers the function that stops listening. */
    subscribe(receive: (packet: unknown) => void): () => void;
  };
  onChallenge(challenge: Challenge, serverNow: number, botId: string): unknown;
  /** A bot sees no more of a rival than a player would. */
  filterIntel<Intel extends Pick<IntelPayload, 'cards' | 'items'>>(intel: Intel): Intel;
  onRank(rank: ToldRank, playerId: string): unknown;
}

/** What the runtime events need of the lobby's other parts. */
export interface RuntimeEventLinks {
  detachInterruptedGame(): boolean;
  updateBotOpponentRank(playerId: string, rank: ToldRank): void;
  updateBotTransport(challenge: Challenge): void;
  currentUserId(): string | undefined;
}

export type LobbyEvents = Pick<
  VersusLobbyBridge,
  | 'onChallengeStarted'
  | 'onWorldStarted'
  | 'onRankUpdate'
  | 'onMatchUpdate'
  | 'onOpen'
  | 'onClose'
  | 'onBack'
  | 'request'
>;

/** How community content is shown is added with the lobby's own code. */
export type GameLobbyBridge = Omit<VersusLobbyBridge, 'contentSummary' | 'contentName' | 'contentImage'>;

/** The makers are handed in, so that the caller decides when the code of lobby and bots is loaded. */
export interface LobbyRuntimeMakers<Lobby, Transport extends LobbyBotTransport> {
  createBotTransport(bridge: BotHostBridge): Transport | null;
  createEvents(links: RuntimeEventLinks): LobbyEvents;
  createLobby(bridge: GameLobbyBridge): Lobby;
  createRunnerLobby(bridge: BotRunnerBridge): Lobby;
}

/** What goes to the lobby as it is, under the lobby's names. */
export type LobbyHandlers = Pick<
  VersusLobbyBridge,
  | 'user'
  | 'displayName'
  | 'profileElo'
  | 'authenticated'
  | 'accountState'
  | 'onAuthRejected'
  | 'onIncomingCountChange'
  | 'rulePreferences'
  | 'quickMessages'
  | 'activity'
  | 'onChallengeRulesUpdated'
  | 'onInvitationReceived'
  | 'playDeathSound'
  | 'isPressUsed'
  | 'keyboardActive'
  | 'modalActive'
  | 'onOpponentBoard'
  | 'onOpponentIntel'
  | 'onAttack'
  | 'onAttackResult'
  | 'onAttackNotice'
  | 'onQuickMessage'
  | 'onConnectionState'
  | 'onMatchEliminated'
  | 'onMatchResult'
  | 'onMatchExit'
  | 'openKeyboard'
  | 'authenticate'
  | 'navigate'
  | 'confirm'
  | 'ruleSelect'
  | 'releaseFocusWithin'
>;

interface StoreOptions {
  save: boolean;
  updateLobby: boolean;
}

/** The game's operations from which the rest of the bridges is made. */
export interface LobbyRuntimeActions<World> {
  storeLiveRank(playerId: string, rank: ToldRank): unknown;
  onBotRunnerChallenge: BotRunnerBridge['onChallenge'];
  bootPreloadIsActive(): boolean;
  mainMenuScreenActive(): boolean;
  stopAttractor(): void;
  resetAttractor(): void;
  /** Leaves the demo or the Hall of Fame that an idle menu shows. */
  leaveAttractor(): unknown;
  storeRulePreferences(rules: VersusRules, options: StoreOptions): unknown;
  storeMultiplayerQuickMessages(
    messages: QuickMessage[],
    mode: ChallengeGameMode,
    options: StoreOptions,
  ): unknown;
  hasSeenHelper(key: string, version: number): boolean;
  translate(key: string): string;
  campaignMapWorlds(): readonly World[];
  worldUiAsset(world: World, file: string): string;
  showStartScreen(options: { playMusic: boolean }): void;
  setControlInputMode(mode: 'keyboard'): unknown;
}

export type OfferedWorld = Omit<ChallengeWorld, 'image'>;

export interface VersusLobbyRuntimeDeps<World extends OfferedWorld = OfferedWorld> {
  environment: ChallengeEnvironment & Pick<RuntimeEnvironment, 'parent' | 'location'>;
  botRunnerMode: boolean;
  identity: { readonly googleUser: { sub?: string } | null; readonly revision: number };
  languagePreferences: { readonly language: string };
  runMode: Pick<RunMode, 'versus' | 'coop' | 'running'>;
  inputModeSession: { source(): string };
  challengePauseSession: Pick<ChallengePauseSession, 'setNoticeFocused' | 'setRoomActive'>;
  interruptedGameSession: Pick<InterruptedGameSession, 'detach' | 'roomActive'>;
  opponentReveal: { active(cardFamily: 'vs_reveal_cards' | 'vs_reveal_items'): boolean };
  /** Under which the two guides to the controls are recorded as seen. */
  config: {
    controlsIntroKey: string;
    controlsIntroVersion: number;
    coopControlsIntroKey: string;
    coopControlsIntroVersion: number;
  };
  handlers: LobbyHandlers;
  actions: LobbyRuntimeActions<World>;
}
