/** What goes to and comes from `/social/challenges`. Times are the server's milliseconds. */
import type { LanguageCode } from '../../i18n/languages';
import type { PlayerPiece } from '../versus/player-pieces';
import type { VersusRules } from '../versus/versus-rules';

export type ChallengeState = 'waiting' | 'started' | 'finished' | 'cancelled';
export type ChallengeGameMode = 'versus' | 'coop';
export type ParticipantStatus = 'pending' | 'accepted' | 'ready' | 'declined' | 'left';

export interface PlayerCard {
  id: string;
  name: string;
  /** An image address; may be empty. */
  avatar: string;
  elo: number;
  piece: PlayerPiece;
}

export interface Participant extends PlayerCard {
  status: ParticipantStatus;
  bot: boolean;
}

export type ContentName = string | Partial<Record<LanguageCode, string>>;

export interface ContentSelection {
  type: 'world' | 'campaign';
  id: string;
}

export interface ChallengeContentWorld {
  worldId: string;
  userId: string;
  name: ContentName;
  assetPack?: string;
  mapKey?: string;
  mapCustom?: boolean;
  mapTs?: number;
  /** The world's `contentRevision` when the room was made. */
  revision: number;
  levelCount: number;
}

/** The community world or campaign that a match is played on. */
export interface ChallengeContent extends ContentSelection {
  name: ContentName;
  imageKey: string;
  worldCount: number;
  levelCount: number;
  worlds: ChallengeContentWorld[];
}

export type DeathCause = 'overflow' | 'timeout' | 'skull' | 'deathmatch';
export type ForfeitCause = 'disconnect' | 'abandon';
/** "death" when no cause was reported, "score" when the player was still playing and merely beaten. */
export type EliminationReason = DeathCause | ForfeitCause | 'death' | 'score';

export interface MatchPlayer {
  id: string;
  name: string;
  status: 'alive' | 'eliminated';
  /** The running total of the match. */
  score: number;
  /** Levels of the current world whose missions are met, and those that are reported with their score. */
  finishedLevels: number;
  completedLevels: number;
  reason?: EliminationReason;
  /** Higher is later. */
  eliminationOrder?: number;
  eloAtStart: number;
}

export type MatchPhase = 'selecting' | 'preparing' | 'playing';

export interface MatchWorld {
  /** 0 while the first world is chosen. */
  round: number;
  phase: MatchPhase;
  /** Absent until the first world is chosen. */
  id?: number | 'deathmatch';
  /** Absent in co-op and in a duel's chosen world. */
  mode?: 'deathmatch' | 'campaign_race' | 'random';
  raceMode?: 'full' | 'world';
  /** The level within the world, in mode "random". */
  level?: number;
  startGlobalLevel?: number;
  levelCount?: number;
  /** The level that everybody has completed, and when the next one starts. Not in a race. */
  readyLevel?: number;
  nextLevelAt?: number;
  chooserId?: string;
  chooseBy?: number;
  readyIds: string[];
  /** Ids of the worlds already played. */
  completed: number[];
  /** The chosen world of a community campaign. */
  communityWorldId?: string;
}

export interface MatchStanding {
  id: string;
  placement: number;
  eloBefore: number;
  eloAfter: number;
  eloDelta: number;
  /** 0 when the rating wasn't touched. */
  eloUpdatedAt: number;
}

export interface MatchResult {
  /** Absent in a draw and in co-op. */
  winnerId?: string;
  cooperative: boolean;
  rated: boolean;
  finishedAt: number;
  /** Best first. */
  standings: MatchStanding[];
}

export interface Match {
  /** The seed of every shared random stream. */
  pieceSeed: number;
  controlsGuide: { required: boolean; closed: boolean };
  /** In the order of the roster. */
  players: MatchPlayer[];
  world: MatchWorld;
  result?: MatchResult;
}

/** The snapshot of an invitation, of its room and of the match that follows. */
export interface Challenge {
  id: string;
  /** Rises with every visible change. */
  revision: number;
  state: ChallengeState;
  gameMode: ChallengeGameMode;
  createdAt: number;
  host: PlayerCard;
  /** In the order of invitation. */
  participants: Participant[];
  /** The host, then the participants who neither declined nor left. Fixed from the start. */
  roster: string[];
  /** Absent in co-op. */
  rules?: VersusRules;
  /** Null for the main campaign. */
  content: ChallengeContent | null;
  /** Guests who accepted are enough for a start, and the host may still change the rules. */
  preflight: boolean;
  startedAt?: number;
  /** When the current world starts; set in the phase "playing". */
  launchAt?: number;
  /** In the host's copy of a room that everybody declined or left. */
  clearSelection?: boolean;
  match?: Match;
}

export interface ControlsGuideFields {
  /** The version of the guide that the client can show: 1 for versus, 2 for co-op. */
  controlsGuideSupported?: number;
  controlsGuideSeen?: number;
}

/** What is decided in the room, before the start. */
export type RoomAction =
  | {
      action: 'create';
      participants: string[];
      piece?: PlayerPiece;
      gameMode: ChallengeGameMode;
      content?: ContentSelection | null;
      rules?: VersusRules;
      /** Of the players who were added by their address. */
      participantEmails?: Record<string, string>;
    }
  | ({ action: 'accept'; piece?: PlayerPiece } & ControlsGuideFields)
  | ({ action: 'ready' } & ControlsGuideFields)
  | { action: 'unready' | 'decline' | 'leave' | 'cancel' }
  | { action: 'remove'; targetId: string }
  | { action: 'configure'; rules: VersusRules }
  | ({
      action: 'start';
      prepareWorlds?: boolean;
      rules?: VersusRules;
      chooserId?: string;
    } & ControlsGuideFields)
  | { action: 'select_piece'; piece: PlayerPiece };

/** How a game stood when its player was out. */
export interface LastRank {
  score?: number;
  /** In a deathmatch only. */
  health?: number;
}

interface Loss {
  cause?: string;
  /** A host's bots may be all that is left: between them, these decide. */
  botScores?: Record<string, number>;
}

/** What a player reports about their own game, and a host about a bot's. */
export type PlayerReport =
  | { action: 'heartbeat' }
  | ({ action: 'eliminate' } & Loss & LastRank)
  | ({ action: 'forfeit' } & Loss)
  | { action: 'level_finish'; round: number; level: number }
  | { action: 'level_complete'; round: number; level: number; score: number }
  | { action: 'ready_world'; round: number };

type ForBot<Report> = Report extends { action: infer Name extends string }
  ? Omit<Report, 'action'> & { action: `bot_${Name}`; targetId: string }
  : never;
export type BotReport = ForBot<PlayerReport>;

/** One that comes late, twice or for an old round is no error: it is answered with the snapshot as it is. */
export type MatchAction =
  | PlayerReport
  | BotReport
  | { action: 'cancel_selection' }
  | { action: 'choose_world'; round: number; worldId: number; levelCount?: number }
  | { action: 'controls_close'; round: number };

export type ChallengeAction = RoomAction | MatchAction;

export interface ChallengeAnswer {
  challenge: Challenge;
  serverTimeMs: number;
}

export interface ChallengeInbox {
  hosted: Challenge | null;
  incoming: Challenge[];
  serverTimeMs: number;
}

export interface ChallengeResetAnswer {
  ignoredIds: string[];
  serverTimeMs: number;
}

export type ChallengeErrorCode =
  | 'CHALLENGE_ACTIVE'
  | 'CHALLENGE_CHANGED'
  | 'CHALLENGE_CLOSED'
  | 'CHALLENGE_NOT_FOUND'
  | 'NO_ACCEPTED_PLAYERS'
  | 'PLAYER_INVITATIONS_BLOCKED'
  | 'PLAYER_NOT_FOUND'
  | 'PLAYER_UNAVAILABLE'
  | 'TRY_AGAIN';
