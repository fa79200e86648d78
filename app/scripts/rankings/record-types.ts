import type { CommunityPlayTime } from '../community/runs/play-time';
import type { PendingHighscore } from './pending-highscores';
import type { SendRecord } from './record-sender';

/** What a finished game hands in. The prompt adds the name, the submission the score. */
export interface HighscorePayload {
  /** The board: `campaign` when absent. */
  worldId?: string;
  score?: number;
  name?: string;
  world: number | string;
  level: number;
  /** How the game ended; null when the final boss was beaten. */
  cause: string | null;
  causeLabel?: string | null;
  durationSeconds: number;
}

/** One entry of a board. */
export interface ScoreRow extends Partial<HighscorePayload> {
  scoreId?: string;
  userSub?: string;
  /** Milliseconds since the epoch. */
  createdAt?: number;
  gameId?: string;
  coopPlayers?: readonly { userSub?: string; id?: string }[];
  avatarUrl?: string;
  avatarProvider?: string;
  /** Whose initials stand in for the picture, when it isn't `name`. */
  avatarName?: string;
  /** The record still waits to be sent. */
  pendingSync?: true;
}

export interface HighscoreCache {
  cachedAt: number;
  scores: readonly ScoreRow[];
}

export interface PublicProfile {
  avatar?: string;
  provider?: string;
}

/** The boards as they were last seen, and the records that wait for the network. */
export interface HighscoreStore {
  /** The records that wait to be sent, oldest first. */
  readPendingHighscores(): readonly PendingHighscore[];
  /** It becomes the record of whoever is signed in, unless another owner is given. */
  queuePendingHighscore(
    payload: HighscorePayload,
    options?: { anonymous?: boolean; owner?: string },
  ): ScoreRow;
  /**
   * Answers how many are left; nothing when the server can't be reached. A record whose owner isn't signed in waits,
   * and holds up no other.
   */
  syncPendingHighscores(): Promise<number | undefined>;
  /** With the player's unsent records among the rows. */
  readHighscoresCache(worldId: string): readonly ScoreRow[] | null;
  readHighscoresCacheMeta(worldId: string): HighscoreCache | null;
  isHighscoresCacheFresh(worldId: string, ttlMs?: number): boolean;
  invalidateHighscoresCache(worldId: string): void;
  writeHighscoresCache(worldId: string, scores: readonly ScoreRow[]): void;
  /** Rejects when the board can't be loaded. */
  fetchHighscoresTop(worldId?: string, limit?: number): Promise<readonly ScoreRow[]>;
  loadPublicProfileMap(
    userIds: readonly string[],
    options?: { signal?: AbortSignal },
  ): Promise<ReadonlyMap<string, PublicProfile | null>>;
  /** Never rejects. */
  refreshHighscoresInBackground(options?: {
    force?: boolean;
    worldId?: string;
    limit?: number;
  }): Promise<readonly ScoreRow[] | null>;
}

/** Counts the seconds in which the run is really played. */
export interface RankingDuration {
  /** With fractions. */
  readonly elapsedSeconds: number;
  reset(): void;
  restore(seconds: number): void;
  /** Once per frame, with the frame's time in ms. */
  accumulate(frameTime: number): void;
  /** Whole, and never less than 1: what a record says. */
  currentSeconds(): number;
  /** How long a run to a row's level lasts; 0 when that can't be told. */
  estimatedSeconds(row: ScoreRow): number;
  /** What a row says, or an estimate when it is too old to say it. */
  rankingSeconds(row: ScoreRow): number;
  formatMinutes(seconds: number): string;
  formatSurvival(seconds: number): string;
}

/** Drives the duration, and shows a survivor's rank anew every second. */
export type RankDisplayCadence = Pick<RankingDuration, 'reset' | 'accumulate'>;

/** Keeps a late answer about one game's record from opening a screen over the next game. */
export interface PostGameRankingTransition {
  readonly signal: AbortSignal | null;
  /** Ends what ran before, and answers a token for `isCurrent`. */
  begin(): number;
  cancel(): void;
  isCurrent(token: number): boolean;
  /** What follows the prompt. */
  setAfterClose(action: (() => void) | null): void;
  /** True when something follows. */
  closePrompt(): boolean;
}

export interface SubmittedRecordSession {
  remember(record: ScoreRow | null | undefined, fallback?: ScoreRow): void;
  /** Whether the row is the record that was handed in last. */
  matches(row: ScoreRow): boolean;
}

/** What the prompt shows. An administrator's run is only previewed: it never becomes a record. */
export interface PromptedRecord extends HighscorePayload {
  adminPreview?: true;
}

/** The dialog that asks for the name of a new record. */
export interface HighscorePrompt {
  readonly gameData: PromptedRecord | null;
  /** Another one for every showing. */
  readonly sessionId: number;
  show(score: number, sourceData: PromptedRecord, rank?: number | undefined): boolean;
  /** While a record is being sent, it can't be sent again. */
  setSubmitting(isSubmitting: boolean): void;
  close(): void;
  /** Takes it off the page, and answers what asks again. Null when nothing is being asked. */
  putAside(): (() => void) | null;
  release(): void;
}

export interface HighscoreSubmission {
  /** True when the prompt was shown: it then leads on to the next screen. */
  check(
    gameScore: number,
    gameData: HighscorePayload,
    options?: { signal?: AbortSignal | null; isCurrent?(): boolean },
  ): Promise<boolean>;
  submit(name: string): Promise<void>;
  /**
   * Takes the question for a new record off the page, or forgets the look whether it is one, and answers what asks
   * again. Null when there is nothing to ask.
   */
  putAside(): (() => void) | null;
}

export interface WorldScoresModal {
  open(
    worldId: string,
    worldName: string,
    options?: { bgUrl?: string; accent?: string; accentRgb?: string; subtitle?: string },
  ): void;
  close(): void;
}

export interface GameplayRecordRuntime {
  transition: PostGameRankingTransition;
  submittedRecord: SubmittedRecordSession;
  duration: RankingDuration;
  cadence: RankDisplayCadence;
  store: HighscoreStore;
  sendRecord: SendRecord;
  communityTime: CommunityPlayTime;
}
